namespace Nexo.Entities;

/// <summary>A system of the entity component system. The interfaces that it implements determine when it runs.</summary>
public interface ISystem;

public interface IPoolSystem : ISystem
{
    /// <summary>Sets the pool of the system. Called once, before all other methods.</summary>
    void SetPool(Pool pool);
}

public interface IInitializeSystem : ISystem
{
    void Initialize();
}

public interface IExecuteSystem : ISystem
{
    void Execute();
}

public interface ICleanupSystem : ISystem
{
    void Cleanup();
}

public interface ITearDownSystem : ISystem
{
    void TearDown();
}

/// <summary>A system that only runs after changes. It receives the entities that have changed since its last run.</summary>
public interface IReactiveSystem : ISystem
{
    Matcher Trigger { get; }

    GroupEvents TriggerEvents => GroupEvents.Added;

    void Execute(IReadOnlyList<Entity> entities);
}

/// <summary>An ordered list of systems. Each method, such as <see cref="Execute"/>, runs the systems in this order.</summary>
public sealed class Systems
{
    private readonly List<ISystem> _systems = [];
    private readonly List<IExecuteSystem> _executeSystems = [];
    private readonly List<ICleanupSystem> _cleanupSystems = [];
    private readonly List<ReactiveSystemRunner> _reactiveSystems = [];

    public Systems Add(ISystem system, Pool pool)
    {
        (system as IPoolSystem)?.SetPool(pool);
        _systems.Add(system);
        if (system is IReactiveSystem reactiveSystem)
        {
            var collector = new Collector(pool.GetGroup(reactiveSystem.Trigger), reactiveSystem.TriggerEvents);
            var runner = new ReactiveSystemRunner(reactiveSystem, collector);
            _reactiveSystems.Add(runner);
            _executeSystems.Add(runner);
        }
        else if (system is IExecuteSystem executeSystem)
        {
            _executeSystems.Add(executeSystem);
        }

        if (system is ICleanupSystem cleanupSystem)
        {
            _cleanupSystems.Add(cleanupSystem);
        }

        return this;
    }

    public void Initialize()
    {
        foreach (var system in _systems)
        {
            (system as IInitializeSystem)?.Initialize();
        }
    }

    public void Execute()
    {
        foreach (var system in _executeSystems)
        {
            SafeInvoker.Run(static system => system.Execute(), system);
        }
    }

    public void Cleanup()
    {
        foreach (var system in _cleanupSystems)
        {
            SafeInvoker.Run(static system => system.Cleanup(), system);
        }
    }

    public void TearDown()
    {
        foreach (var system in _systems)
        {
            if (system is ITearDownSystem tearDown)
            {
                SafeInvoker.Run(static system => system.TearDown(), tearDown);
            }
        }
    }

    /// <summary>Stops collecting changed entities for the reactive systems.</summary>
    public void DeactivateCollectors()
    {
        foreach (var runner in _reactiveSystems)
        {
            runner.Collector.Deactivate();
        }
    }

    private sealed class ReactiveSystemRunner(IReactiveSystem system, Collector collector) : IExecuteSystem
    {
        private readonly List<Entity> _changedEntities = [];

        public Collector Collector => collector;

        public void Execute()
        {
            if (collector.Count == 0)
            {
                return;
            }

            foreach (var entity in collector.Entities)
            {
                if (entity.IsEnabled)
                {
                    _changedEntities.Add(entity);
                }
            }

            // The collector is cleared first, so that entities that the system itself changes are collected for its next run.
            collector.Clear();
            try
            {
                if (_changedEntities.Count > 0)
                {
                    system.Execute(_changedEntities);
                }
            }
            finally
            {
                _changedEntities.Clear();
            }
        }
    }
}
