/*
 * Checks the rules for entities, their components, the groups that track them and the systems that
 * react to them. A pool creates entities and stores components under integer indices. A group
 * keeps the entities that fit its matcher and raises events when their components change, and a
 * reactive system is handed the entities that have come to fit its trigger. xUnit creates a new
 * instance of the class for each test, so no test sees the entities or groups of another.
 */
using Nexo.Entities;
using Xunit;

namespace Nexo.Tests;

public class EntityTests
{
    /// <summary>
    /// These indices are positions in the name array given to the pool, so both must be changed
    /// together.
    /// </summary>
    private const int Plant = 0;
    private const int Position = 1;
    private const int Selected = 2;
    private readonly Pool _pool = new("Farm", ["Plant", "Position", "Selected"]);

    [Fact]
    public void GroupsFollowTheirEntitiesAndReportEachChange()
    {
        var events = new List<string>();
        var group = _pool.GetGroup(Matcher.AllOf(Plant, Position));
        group.Added += (_, index, component) => events.Add($"added {component} as {index}");
        group.Removed += (_, index, component) => events.Add($"removed {component} as {index}");
        group.Updated += (_, _, oldComponent, newComponent) => events.Add($"updated {oldComponent} to {newComponent}");

        var entity = _pool.CreateEntity().Add(Plant, new TextComponent("corn"));
        // The matcher needs both components, so an entity with only a plant is not in the group
        // yet.
        Assert.Empty(events);

        entity.Add(Position, new TextComponent("left"));
        // The entity stays in the group, yet a replacement raises three events in this order:
        // removed, added, updated.
        entity.Replace(Position, new TextComponent("right"));
        // The matcher does not mention this index, so the group stays silent.
        entity.Add(Selected, new TextComponent("yes"));
        entity.Remove(Plant);
        Assert.Equal(
            [
                $"added left as {Position}",
                $"removed left as {Position}", $"added right as {Position}", "updated left to right",
                $"removed corn as {Plant}",
            ],
            events);
    }

    [Fact]
    public void EqualMatchersHaveTheSameGroup()
    {
        // Nested matchers are merged and the order of indices does not count, so this equals a
        // matcher for 0 and 1.
        var nestedMatcher = Matcher.AllOf(Matcher.AllOf(Position), Matcher.AllOf(Plant));
        Assert.Same(_pool.GetGroup(Matcher.AllOf(Plant, Position)), _pool.GetGroup(nestedMatcher));
    }

    [Fact]
    public void AGroupCanBeEnumeratedWhileEntitiesAreDestroyed()
    {
        var group = _pool.GetGroup(Matcher.AllOf(Plant));
        // ToArray creates the plants now. Without it, the lazy query would create them only when
        // the assertion below enumerates it.
        var entities = Enumerable.Range(0, 100).Select(_ => CreatePlant()).ToArray();
        // Destroying an entity takes it out of the group during this loop. A plain List would
        // throw on the next step, so the enumeration has to tolerate such changes.
        foreach (var entity in group.Entities)
        {
            if (!IsKept(entity))
            {
                _pool.DestroyEntity(entity);
            }
        }

        Assert.Equal(entities.Where(IsKept), group.Entities);
        Assert.Equal(10, _pool.Count);

        static bool IsKept(Entity entity) => entity.CreationIndex % 10 == 3;
    }

    [Fact]
    public void SingleEntityIsNullForAnEmptyGroupAndThrowsForSeveralEntities()
    {
        var group = _pool.GetGroup(Matcher.AllOf(Plant));
        CreatePlant();
        CreatePlant();
        Assert.Throws<EntityException>(() => group.SingleEntity);

        _pool.DestroyAllEntities();
        // The group was fetched before the entities were destroyed and still follows the pool, so
        // it is empty now.
        Assert.Null(group.SingleEntity);
    }

    [Fact]
    public void AnyOfRestrictsAMatcher()
    {
        var matcher = Matcher.AllOf(Position).AnyOf(Plant, Selected);
        var entity = _pool.CreateEntity().Add(Position, new TextComponent(""));
        // Position satisfies the AllOf part, but neither of the two AnyOf components is present.
        Assert.False(matcher.Matches(entity));
        Assert.True(matcher.Matches(entity.Add(Selected, new TextComponent(""))));
        Assert.Equal(Matcher.AllOf(Position).AnyOf(Selected, Plant), matcher);
        Assert.NotEqual(Matcher.AllOf(Position, Plant), matcher);
    }

    [Fact]
    public void RemovedComponentsAreReusedAfterTheRemovedEvent()
    {
        IComponent? removedComponent = null;
        _pool.GetGroup(Matcher.AllOf(Plant)).Removed += (_, _, component) => removedComponent = component;
        var component = _pool.Take<TextComponent>(Plant);
        _pool.DestroyEntity(_pool.CreateEntity().Add(Plant, component));
        Assert.Same(component, removedComponent);
        // Destroying the entity handed its component back to the pool, which gives it out again.
        // The second Take finds the store empty and must return a different object.
        Assert.Same(component, _pool.Take<TextComponent>(Plant));
        Assert.NotSame(component, _pool.Take<TextComponent>(Plant));
    }

    [Fact]
    public void AComponentThatReplacesItselfIsNotReusedForAnotherEntity()
    {
        var component = _pool.Take<TextComponent>(Position);
        // A replaced component normally becomes free for reuse. Here the old and the new one are
        // the same object and still in use, so reusing it would make two entities share one
        // component.
        _pool.CreateEntity().Add(Position, component).Replace(Position, component);
        Assert.NotSame(component, _pool.Take<TextComponent>(Position));
    }

    [Fact]
    public void AHandlerCanDestroyTheEntityThatIsBeingDestroyed()
    {
        var other = _pool.CreateEntity().Add(Position, new TextComponent(""));
        // The handler runs in the middle of the destruction, so this nested call must be harmless.
        // Destroying an entity whose destruction has finished throws, as InvalidOperationsThrow
        // checks.
        _pool.GetGroup(Matcher.AllOf(Plant)).Removed += (entity, _, _) => _pool.DestroyEntity(entity);
        _pool.DestroyEntity(_pool.CreateEntity().Add(Plant, new TextComponent("")));
        Assert.Equal([other], _pool.Entities);
    }

    [Fact]
    public void InvalidOperationsThrow()
    {
        var entity = CreatePlant();
        Assert.Throws<EntityException>(() => entity.Add(Plant, new TextComponent("")));
        Assert.Throws<EntityException>(() => entity.Get(Position));
        Assert.Throws<EntityException>(() => entity.Remove(Position));

        entity.Retain(this);
        // An owner can retain an entity only once at a time.
        Assert.Throws<EntityException>(() => entity.Retain(this));

        _pool.DestroyEntity(entity);
        entity.Release(this);
        Assert.Throws<EntityException>(() => entity.Replace(Plant, new TextComponent("")));
        Assert.Throws<EntityException>(() => _pool.DestroyEntity(entity));
    }

    [Fact]
    public void AReactiveSystemReceivesTheEntitiesAddedSinceItsLastRun()
    {
        var system = new RecordingSystem();
        var systems = new Systems().Add(system, _pool);
        // Nothing has been collected yet, so the system is not called at all, not even with an
        // empty list.
        systems.Execute();
        Assert.Equal(0, system.RunCount);

        var first = CreatePlant();
        var second = CreatePlant();
        var destroyed = CreatePlant();
        // The replacement raises a second added event for this entity, but the system must receive
        // it only once.
        first.Replace(Plant, new TextComponent(""));
        _pool.DestroyEntity(destroyed);
        systems.Execute();
        // The first run used up the collected entities, so this one must not call the system
        // again.
        systems.Execute();
        Assert.Equal([first, second], system.ReceivedEntities);
        Assert.Equal(1, system.RunCount);
    }

    private Entity CreatePlant() => _pool.CreateEntity().Add(Plant, new TextComponent(""));

    private sealed class TextComponent(string text) : IComponent
    {
        public TextComponent()
            : this("")
        {
        }

        /// <summary>
        /// The event test formats components into its log entries, which makes this text visible
        /// there.
        /// </summary>
        public override string ToString() => text;
    }

    private sealed class RecordingSystem : IReactiveSystem
    {
        public int RunCount { get; private set; }

        public List<Entity> ReceivedEntities { get; } = [];

        public Matcher Trigger => Matcher.AllOf(Plant);

        public void Execute(IReadOnlyList<Entity> entities)
        {
            RunCount++;
            // The entities are copied and accumulate over all runs, so one delivered twice would
            // show up in the assertion.
            ReceivedEntities.AddRange(entities);
        }
    }
}
