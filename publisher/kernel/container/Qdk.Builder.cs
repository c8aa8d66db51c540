using System.Reflection;
using Quenza.Core.QLogger;

namespace Quenza.Core;

public sealed partial class Qdk
{
    /// <summary>Collects registrations and builds the dependency injection container from them.</summary>
    /// <remarks>No service is created before <see cref="Build"/>. A later factory replaces an earlier one of the same type.</remarks>
    public sealed partial class Builder
    {
        private const BindingFlags ConstructorFlags = BindingFlags.Public | BindingFlags.Instance | BindingFlags.DoNotWrapExceptions;
        private readonly BuilderState _state = new();

        public Builder(QdkSettings settings) => Set(settings);

        /// <summary>The number of <see cref="Dependency"/> classes that have been registered.</summary>
        public int StateDependencies => _state.DependenciesRegistered.Count;

        /// <summary>
        /// Registers a package through its <see cref="Dependency"/> class, after the packages that it depends on. Does nothing if the
        /// package is already registered.
        /// </summary>
        public void Register<T>()
            where T : Dependency => Register(typeof(T));

        /// <inheritdoc cref="Register{T}"/>
        public void Register(Type type)
        {
            if (_state.DependenciesRegistered.Contains(type))
            {
                return;
            }

            _state.DependenciesRegistered.Add(type);
            var dependency = (Dependency)Activator.CreateInstance(type, ConstructorFlags, binder: null, args: null, culture: null)!;
            foreach (var prerequisite in dependency.Dependencies)
            {
                Register(prerequisite);
            }

            Log<Qdk>.Trace("Registering {0}", type.Name);
            dependency.Init(this);
        }

        /// <summary>Registers every concrete <see cref="Dependency"/> class that the locator finds.</summary>
        /// <param name="locator">Finds the types to search, or null to search all loaded assemblies.</param>
        public void RegisterAll(ITypeLocator? locator = null)
        {
            foreach (var type in (locator ?? new DefaultTypeLocator()).GetTypes())
            {
                if (type.IsSubclassOf(typeof(Dependency)) && !type.IsAbstract)
                {
                    Register(type);
                }
            }
        }

        /// <summary>Registers an existing object as the service of its type.</summary>
        public void Set<T>(T instance) => SetFactory(_ => instance);

        /// <inheritdoc cref="Set{T}"/>
        public void Set(Type type, object? instance) => SetFactory(type, _ => instance);

        public void SetFactory<T>(Factory<T> factory)
        {
            ArgumentNullException.ThrowIfNull(factory);
            SetFactory(typeof(T), initializer => factory(initializer));
        }

        public void SetFactory(Type type, Factory<object?> factory)
        {
            Log<Qdk>.Trace("Setting factory to {0}", type?.Name ?? "");
            ArgumentNullException.ThrowIfNull(type);
            ArgumentNullException.ThrowIfNull(factory);
            _state.FactoryMethods[type] = factory;
        }

        /// <summary>
        /// Adds a decorator, which can wrap or replace the service of its type. Decorators run right after the factory, in the order in
        /// which they were added.
        /// </summary>
        public void AddDecorator<T>(Decorator<T> decorator)
        {
            ArgumentNullException.ThrowIfNull(decorator);
            AddDecorator(typeof(T), (initializer, current) => decorator(initializer, Cast<T>(current)));
        }

        /// <inheritdoc cref="AddDecorator{T}"/>
        public void AddDecorator(Type type, Decorator<object?> decorator)
        {
            Log<Qdk>.Trace("Adding decorator to {0}", type?.Name ?? "");
            ArgumentNullException.ThrowIfNull(type);
            ArgumentNullException.ThrowIfNull(decorator);
            if (!_state.DecoratorLists.TryGetValue(type, out var decorators))
            {
                decorators = [];
                _state.DecoratorLists[type] = decorators;
            }

            decorators.Add(decorator);
        }

        /// <summary>Removes all decorators of a service type. Returns false if there were none.</summary>
        public bool RemoveDecorators<T>() => RemoveDecorators(typeof(T));

        /// <inheritdoc cref="RemoveDecorators{T}"/>
        public bool RemoveDecorators(Type type)
        {
            Log<Qdk>.Trace("Removing decorators from {0}", type?.Name ?? "");
            ArgumentNullException.ThrowIfNull(type);
            return _state.DecoratorLists.Remove(type);
        }

        /// <inheritdoc cref="Qdk.OnDispose{T}"/>
        public void OnDispose<T>(Action action) => OnDispose(typeof(T), action);

        /// <inheritdoc cref="Qdk.OnDispose{T}"/>
        public void OnDispose(Type type, Action action) => _state.InstancesDisposalActions.Add(type, action);

        /// <summary>Creates a new container, including every service that has a factory.</summary>
        /// <param name="validateDependencyUnions">
        /// Whether to check first that all packages required by other packages are registered.
        /// </param>
        public Qdk Build(bool validateDependencyUnions)
        {
            if (validateDependencyUnions)
            {
                ValidateDependencyRules(_state.DependenciesRegistered);
            }

            return new Initializer(_state).Build();
        }
    }
}
