using Nexo.Entities;
using Xunit;

namespace Nexo.Tests;

public class EntityTests
{
    private const int Plant = 0;
    private const int Position = 1;
    private const int Selected = 2;
    private readonly Pool _pool = new("Farm", ["Plant", "Position", "Selected"]);

    [Fact]
    public void GroupsFollowTheirEntitiesAndReportEachChange()
    {
        var events = new List<string>();
        var group = _pool.GetGroup(Matcher.AllOf(Plant, Position));
        group.Added += (_, index, c) => events.Add($"+{index}{c}");
        group.Removed += (_, index, c) => events.Add($"-{index}{c}");
        group.Updated += (_, index, old, c) => events.Add($"{old}>{c}");

        var entity = _pool.CreateEntity().Add(Plant, new TextComponent("a"));
        Assert.Empty(events);
        entity.Add(Position, new TextComponent("b"));
        entity.Replace(Position, new TextComponent("c"));
        entity.Add(Selected, new TextComponent("x"));
        entity.Remove(Plant);
        Assert.Equal(["+1b", "-1b", "+1c", "b>c", "-0a"], events);
        Assert.Same(group, _pool.GetGroup(Matcher.AllOf(Matcher.AllOf(Position), Matcher.AllOf(Plant))));
    }

    [Fact]
    public void AGroupCanBeEnumeratedWhileEntitiesAreDestroyed()
    {
        var group = _pool.GetGroup(Matcher.AllOf(Plant));
        var all = Enumerable.Range(0, 100).Select(_ => _pool.CreateEntity().Add(Plant, new TextComponent(""))).ToArray();
        foreach (var entity in group.Entities)
        {
            if (entity.CreationIndex % 10 != 3)
            {
                _pool.DestroyEntity(entity);
            }
        }

        Assert.Equal(all.Where(e => e.CreationIndex % 10 == 3), group.Entities);
        Assert.Equal(10, _pool.Count);
        Assert.Throws<EntityException>(() => group.SingleEntity);
        _pool.DestroyAllEntities();
        Assert.Null(group.SingleEntity);
    }

    [Fact]
    public void AnyOfRestrictsAMatcher()
    {
        var matcher = Matcher.AllOf(Position).AnyOf(Plant, Selected);
        var entity = _pool.CreateEntity().Add(Position, new TextComponent(""));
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
        var data = _pool.Take<TextComponent>(Plant);
        _pool.DestroyEntity(_pool.CreateEntity().Add(Plant, data));
        Assert.Same(data, removedComponent);
        Assert.Same(data, _pool.Take<TextComponent>(Plant));
        Assert.NotSame(data, _pool.Take<TextComponent>(Plant));

        var changed = _pool.Take<TextComponent>(Position);
        _pool.CreateEntity().Add(Position, changed).Replace(Position, changed);
        Assert.NotSame(changed, _pool.Take<TextComponent>(Position));
    }

    [Fact]
    public void AHandlerCanDestroyTheEntityThatIsBeingDestroyed()
    {
        var other = _pool.CreateEntity().Add(Position, new TextComponent(""));
        _pool.GetGroup(Matcher.AllOf(Plant)).Removed += (entity, _, _) => _pool.DestroyEntity(entity);
        _pool.DestroyEntity(_pool.CreateEntity().Add(Plant, new TextComponent("")));
        Assert.Equal([other], _pool.Entities);
    }

    [Fact]
    public void InvalidOperationsThrow()
    {
        var entity = _pool.CreateEntity().Add(Plant, new TextComponent(""));
        Assert.Throws<EntityException>(() => entity.Add(Plant, new TextComponent("")));
        Assert.Throws<EntityException>(() => entity.Get(Position));
        Assert.Throws<EntityException>(() => entity.Remove(Position));
        entity.Retain(this);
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
        systems.Execute();
        Assert.Equal(0, system.RunCount);

        var first = _pool.CreateEntity().Add(Plant, new TextComponent(""));
        var second = _pool.CreateEntity().Add(Plant, new TextComponent(""));
        var gone = _pool.CreateEntity().Add(Plant, new TextComponent(""));
        first.Replace(Plant, new TextComponent(""));
        _pool.DestroyEntity(gone);
        systems.Execute();
        systems.Execute();
        Assert.Equal([first, second], system.ReceivedEntities);
        Assert.Equal(1, system.RunCount);
    }

    private sealed class TextComponent(string text) : IComponent
    {
        public TextComponent()
            : this("")
        {
        }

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
            ReceivedEntities.AddRange(entities);
        }
    }
}
