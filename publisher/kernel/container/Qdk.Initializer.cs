using Nexo;
using Quenza.Core.QLogger;

namespace Quenza.Core;

public sealed partial class Qdk
{
    /// <summary>Gives factories and decorators access to the services of the container that is being built.</summary>
    /// <remarks>
    /// Can be stored and used after the container has been built. It then returns the same services as the container. Once the container
    /// has been disposed, no more services are created.
    /// </remarks>
    public sealed class Initializer
    {
        private readonly BuilderState _registrations;
        private readonly QdkState _containerState;
        private readonly Stack<Type> _typesUnderConstruction = new();

        static Initializer() => StaticState.OnReset(() =>
        {
            OnTypeConstructionStarted = null;
            OnTypeConstructionFinished = null;
        });

        internal Initializer(BuilderState builder)
        {
            _registrations = builder;
            _containerState = new QdkState(builder.InstancesDisposalActions.Copy());
        }

        /// <summary>Raised with the full name of a type before its factory is called.</summary>
        public static event Action<string>? OnTypeConstructionStarted;

        /// <summary>Raised with the full name of a type after its service has been created.</summary>
        public static event Action<string>? OnTypeConstructionFinished;

        /// <summary>Returns the service of the given type, creating it first if necessary.</summary>
        public T Get<T>() => Cast<T>(Get(typeof(T)));

        /// <inheritdoc cref="Get{T}"/>
        public object? Get(Type type)
        {
            ArgumentNullException.ThrowIfNull(type);
            if (_containerState.Instances.TryGetValue(type, out var instance))
            {
                return instance;
            }

            if (_containerState.IsDisposed || !_registrations.FactoryMethods.TryGetValue(type, out var factory))
            {
                throw CreateNotRegisteredException(type);
            }

            return Construct(type, factory);
        }

        /// <inheritdoc cref="Qdk.OnDispose{T}"/>
        public void OnDispose<T>(Action action) => OnDispose(typeof(T), action);

        /// <inheritdoc cref="Qdk.OnDispose{T}"/>
        public void OnDispose(Type type, Action action) => _containerState.InstancesDisposalActions.Add(type, action);

        internal Qdk Build()
        {
            foreach (var type in _registrations.FactoryMethods.Keys.ToArray())
            {
                Get(type);
            }

            return new Qdk(_containerState);
        }

        /// <summary>
        /// Returns an existing service, or null if it has not been created yet or has been disposed. Can be called from any thread.
        /// </summary>
        internal T? FindExisting<T>()
            where T : class => _containerState.Instances.GetValueOrDefault(typeof(T)) as T;

        private static void NotifySubscribers(Action<string>? subscribers, Type type)
        {
            foreach (var subscriber in Delegate.EnumerateInvocationList(subscribers))
            {
                try
                {
                    subscriber(type.FullName ?? type.Name);
                }
                catch (Exception)
                {
                    // An exception thrown by a subscriber must not stop the construction or the other subscribers.
                }
            }
        }

        private object? Construct(Type type, Factory<object?> factory)
        {
            Log<Qdk>.Trace("Executing factory for {0}", type.Name);
            if (_typesUnderConstruction.Contains(type))
            {
                var path = string.Join(" -> ", _typesUnderConstruction.Append(type).Select(static enteredType => enteredType.Name));
                throw new InvalidOperationException($"Cycle detected when executing factory for {type.Name}\n{path}");
            }

            NotifySubscribers(OnTypeConstructionStarted, type);
            _typesUnderConstruction.Push(type);
            object? instance;
            try
            {
                instance = ApplyDecorators(type, factory(this));
                _containerState.Add(type, instance);
            }
            finally
            {
                _typesUnderConstruction.Pop();
            }

            Log<Qdk>.Trace("Constructed {0} of {1}", type.Name, GetTypeName(instance));
            NotifySubscribers(OnTypeConstructionFinished, type);
            return instance;
        }

        private object? ApplyDecorators(Type type, object? instance)
        {
            foreach (var decorator in _registrations.DecoratorLists.GetValueOrDefault(type) ?? [])
            {
                Log<Qdk>.Trace("Decorating {0}", type.Name);
                instance = decorator(this, instance);
            }

            return instance;
        }
    }
}
