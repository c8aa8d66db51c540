namespace Quenza.Core;

public sealed partial class Qdk
{
    /// <summary>Base class for classes that register the factories and decorators of a package.</summary>
    /// <remarks>The type arguments of the generic variants are the registration classes that must be registered first.</remarks>
    public abstract class Dependency
    {
        /// <summary>The registration classes that must be registered first, in this order.</summary>
        public virtual IReadOnlyCollection<Type> Dependencies => [];

        public abstract void Init(Builder qdkBuilder);
    }

    /// <summary>
    /// Base class of <see cref="Dependency{T1}"/> and its variants, whose type arguments are the registration classes to register first.
    /// </summary>
    public abstract class DependencyWithPrerequisites : Dependency
    {
        /// <summary>The registration classes that are passed as type arguments to the generic base class, without duplicates.</summary>
        public override IReadOnlyCollection<Type> Dependencies
        {
            get
            {
                var genericBase = GetType();
                while (genericBase.BaseType != typeof(DependencyWithPrerequisites))
                {
                    genericBase = genericBase.BaseType!;
                }

                return [.. genericBase.GetGenericArguments().Distinct()];
            }
        }
    }

    public abstract class Dependency<T1> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8, T9> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8, T9, T10> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8, T9, T10, T11> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8, T9, T10, T11, T12> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8, T9, T10, T11, T12, T13> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8, T9, T10, T11, T12, T13, T14> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8, T9, T10, T11, T12, T13, T14, T15> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8, T9, T10, T11, T12, T13, T14, T15, T16> : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8, T9, T10, T11, T12, T13, T14, T15, T16, T17>
        : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8, T9, T10, T11, T12, T13, T14, T15, T16, T17, T18>
        : DependencyWithPrerequisites;

    public abstract class Dependency<T1, T2, T3, T4, T5, T6, T7, T8, T9, T10, T11, T12, T13, T14, T15, T16, T17, T18, T19>
        : DependencyWithPrerequisites;
}
