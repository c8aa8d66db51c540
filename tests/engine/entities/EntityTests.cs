using Nexo.Entities;
using Xunit;

namespace Nexo.Tests;

public class EntityTests
{
    private const int Plant = 0;
    private const int Place = 1;
    private const int Selected = 2;
    private readonly Pool _pool = new("Farm", ["Plant", "Position", "Selected"]);

    [Fact]
    public void GroupsFollowTheirEntitiesAndReportEachChange()
    {
        var events = new List<string>();
        var group = _pool.GetGroup(Matcher.AllOf(Plant, Place));
        group.Added += (_, index, c) => events.Add($"+{index}{c}");
        group.Removed += (_, index, c) => events.Add($"-{index}{c}");
        group.Updated += (_, index, old, c) => events.Add($"{old}>{c}");

        var entity = _pool.CreateEntity().Add(Plant, new Data("a"));
        Assert.Empty(events);
        entity.Add(Place, new Data("b"));
        entity.Replace(Place, new Data("c"));
        entity.Add(Selected, new Data("x"));
        entity.Remove(Plant);
        Assert.Equal(["+1b", "-1b", "+1c", "b>c", "-0a"], events);
        Assert.Same(group, _pool.GetGroup(Matcher.AllOf(Matcher.AllOf(Place), Matcher.AllOf(Plant))));
    }

    [Fact]
    public void AGroupCanBeEnumeratedWhileEntitiesAreDestroyed()
    {
        var group = _pool.GetGroup(Matcher.AllOf(Plant));
        var all = Enumerable.Range(0, 100).Select(_ => _pool.CreateEntity().Add(Plant, new Data(""))).ToArray();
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
        var matcher = Matcher.AllOf(Place).AnyOf(Plant, Selected);
        var entity = _pool.CreateEntity().Add(Place, new Data(""));
        Assert.False(matcher.Matches(entity));
        Assert.True(matcher.Matches(entity.Add(Selected, new Data(""))));
        Assert.Equal(Matcher.AllOf(Place).AnyOf(Selected, Plant), matcher);
        Assert.NotEqual(Matcher.AllOf(Place, Plant), matcher);
    }

    [Fact]
    public void RemovedComponentsAreReusedAfterTheRemovedEvent()
    {
        IComponent? removedComponent = null;
        _pool.GetGroup(Matcher.AllOf(Plant)).Removed += (_, _, component) => removedComponent = component;
        var data = _pool.Take<Data>(Plant);
        _pool.DestroyEntity(_pool.CreateEntity().Add(Plant, data));
        Assert.Same(data, removedComponent);
        Assert.Same(data, _pool.Take<Data>(Plant));
        Assert.NotSame(data, _pool.Take<Data>(Plant));

        var changed = _pool.Take<Data>(Place);
        _pool.CreateEntity().Add(Place, changed).Replace(Place, changed);
        Assert.NotSame(changed, _pool.Take<Data>(Place));
    }

    [Fact]
    public void AHandlerCanDestroyTheEntityThatIsBeingDestroyed()
    {
        var other = _pool.CreateEntity().Add(Place, new Data(""));
        _pool.GetGroup(Matcher.AllOf(Plant)).Removed += (entity, _, _) => _pool.DestroyEntity(entity);
        _pool.DestroyEntity(_pool.CreateEntity().Add(Plant, new Data("")));
        Assert.Equal([other], _pool.Entities);
    }

    [Fact]
    public void InvalidOperationsThrow()
    {
        var entity = _pool.CreateEntity().Add(Plant, new Data(""));
        Assert.Throws<EntityException>(() => entity.Add(Plant, new Data("")));
        Assert.Throws<EntityException>(() => entity.Get(Place));
        Assert.Throws<EntityException>(() => entity.Remove(Place));
        entity.Retain(this);
        Assert.Throws<EntityException>(() => entity.Retain(this));
        _pool.DestroyEntity(entity);
        entity.Release(this);
        Assert.Throws<EntityException>(() => entity.Replace(Plant, new Data("")));
        Assert.Throws<EntityException>(() => _pool.DestroyEntity(entity));
    }

    [Fact]
    public void AReactiveSystemReceivesTheEntitiesAddedSinceItsLastRun()
    {
        var system = new RecordingSystem();
        var systems = new Systems().Add(system, _pool);
        systems.Execute();
        Assert.Equal(0, system.RunCount);

        var first = _pool.CreateEntity().Add(Plant, new Data(""));
        var second = _pool.CreateEntity().Add(Plant, new Data(""));
        var gone = _pool.CreateEntity().Add(Plant, new Data(""));
        first.Replace(Plant, new Data(""));
        _pool.DestroyEntity(gone);
        systems.Execute();
        systems.Execute();
        Assert.Equal([first, second], system.ReceivedEntities);
        Assert.Equal(1, system.RunCount);
    }

    private sealed class Data(string text) : IComponent
    {
        public Data()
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
