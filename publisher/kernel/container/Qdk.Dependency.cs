namespace Quenza.Core;

public sealed partial class Qdk
{
    /// <summary>Base class for classes that register the factories and decorators of a package.</summary>
    /// <remarks>
    /// If a package depends on others, derive from a generic variant whose type arguments are the <see cref="Dependency"/> classes of those
    /// packages.
    /// </remarks>
    public abstract class Dependency
    {
        /// <summary>The <see cref="Dependency"/> classes that are registered before this one, in this order.</summary>
        public virtual IReadOnlyCollection<Type> Dependencies => [];

        public abstract void Init(Builder qdkBuilder);
    }

    /// <summary>
    /// Base class of <see cref="Dependency{T1}"/> and its variants. Their type arguments are the classes that are registered before them.
    /// </summary>
    public abstract class DependencyWithPrerequisites : Dependency
    {
        /// <summary>The type arguments of the generic base class, without duplicates.</summary>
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
