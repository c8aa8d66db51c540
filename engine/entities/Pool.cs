namespace Nexo.Entities;

/// <summary>Creates and stores entities, and groups them by their components.</summary>
public sealed class Pool
{
    /// <summary>The number of component kinds or groups that a bit mask can hold.</summary>
    private const int BitsPerMask = 64;
    private readonly IReadOnlyList<string> _componentNames;
    private readonly Stack<IComponent>[] _recycledComponents;
    private readonly List<Group>[] _groupsByKind;
    private readonly Dictionary<Matcher, Group> _groups = [];
    private readonly List<Entity> _entities = [];
    private int _nextIndex;

    /// <param name="componentNames">The names of all component kinds, at most 64.</param>
    public Pool(string name, IReadOnlyList<string> componentNames)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(componentNames.Count, BitsPerMask);
        Name = name;
        _componentNames = componentNames;
        _recycledComponents = [.. componentNames.Select(static _ => new Stack<IComponent>())];
        _groupsByKind = [.. componentNames.Select(static _ => new List<Group>())];
    }

    public event Action<Entity>? EntityCreated;

    public event Action<Entity>? EntityWillBeDestroyed;

    public event Action<Entity>? EntityDestroyed;

    public event Action<Group>? GroupCreated;

    public event Action<Group>? GroupCleared;

    public string Name { get; }

    public int TotalComponents => _componentNames.Count;

    public int Count => _entities.Count;

    public Entity[] Entities => [.. _entities];

    internal int GroupCount => _groups.Count;

    public Entity CreateEntity()
    {
        var entity = new Entity(this, _nextIndex++) { IndexInPool = _entities.Count };
        _entities.Add(entity);
        EntityCreated?.Invoke(entity);
        return entity;
    }

    /// <summary>Destroys an entity. Its components are removed first, which removes the entity from all groups.</summary>
    public void DestroyEntity(Entity entity)
    {
        if (!entity.IsEnabled || entity.Pool != this)
        {
            throw new EntityException($"Cannot destroy {entity}!", $"{this} does not contain this entity.");
        }

        if (entity.IsBeingDestroyed)
        {
            // A handler of the events raised below has tried to destroy the entity again.
            return;
        }

        entity.IsBeingDestroyed = true;
        EntityWillBeDestroyed?.Invoke(entity);
        entity.Destroy();

        // The last entity fills the gap.
        var lastEntity = _entities[^1];
        _entities[entity.IndexInPool] = lastEntity;
        lastEntity.IndexInPool = entity.IndexInPool;
        _entities.RemoveAt(_entities.Count - 1);
        EntityDestroyed?.Invoke(entity);
    }

    public void DestroyAllEntities()
    {
        foreach (var entity in Entities.OrderBy(static e => e.CreationIndex))
        {
            // Event handlers may already have destroyed some of the entities.
            if (entity.IsEnabled)
            {
                DestroyEntity(entity);
            }
        }
    }

    /// <summary>Returns the group for a matcher. Equal matchers share the same group.</summary>
    public Group GetGroup(Matcher matcher)
    {
        if (_groups.TryGetValue(matcher, out var group))
        {
            return group;
        }

        group = new Group(matcher, _groups.Count);
        _groups.Add(matcher, group);
        for (var kind = 0; kind < TotalComponents; kind++)
        {
            if ((matcher.ComponentMask & (1ul << kind)) != 0)
            {
                _groupsByKind[kind].Add(group);

                // UpdateGroups stores one bit for each of these groups.
                ArgumentOutOfRangeException.ThrowIfGreaterThan(_groupsByKind[kind].Count, BitsPerMask);
            }
        }

        foreach (var entity in _entities.OrderBy(static e => e.CreationIndex))
        {
            group.UpdateMembership(entity);
        }

        GroupCreated?.Invoke(group);
        return group;
    }

    /// <summary>Returns a removed component for reuse, or creates a new one. The caller sets its data and adds it to an entity.</summary>
    public T Take<T>(int componentIndex)
        where T : IComponent, new() => _recycledComponents[componentIndex].TryPop(out var component) ? (T)component : new T();

    /// <summary>Deletes all components that are stored for reuse.</summary>
    public void ClearComponentStacks()
    {
        foreach (var stack in _recycledComponents)
        {
            stack.Clear();
        }
    }

    /// <summary>Removes all event handlers from the groups. The groups are still updated.</summary>
    public void ClearGroups()
    {
        foreach (var group in _groups.Values)
        {
            group.RemoveEventHandlers();
            GroupCleared?.Invoke(group);
        }
    }

    public void ResetCreationIndex() => _nextIndex = 0;

    public void RemoveEventHandlers()
    {
        EntityCreated = null;
        EntityWillBeDestroyed = null;
        EntityDestroyed = null;
        GroupCreated = null;
        GroupCleared = null;
    }

    public override string ToString() => Name;

    internal string GetComponentName(int componentIndex) => _componentNames[componentIndex];

    internal void Recycle(int componentIndex, IComponent component)
    {
        if (component is not IFlagComponent)
        {
            _recycledComponents[componentIndex].Push(component);
        }
    }

    // All groups are updated before the first event is raised, so that event handlers see a consistent state.
    internal void OnComponentAdded(Entity entity, int componentIndex, IComponent component)
    {
        var groups = _groupsByKind[componentIndex];
        var changedGroupMask = UpdateGroups(groups, entity);
        for (var i = 0; changedGroupMask != 0; i++, changedGroupMask >>= 1)
        {
            if ((changedGroupMask & 1) != 0)
            {
                groups[i].RaiseAdded(entity, componentIndex, component);
            }
        }
    }

    internal void OnComponentRemoved(Entity entity, int componentIndex, IComponent component)
    {
        var groups = _groupsByKind[componentIndex];
        var changedGroupMask = UpdateGroups(groups, entity);
        for (var i = 0; changedGroupMask != 0; i++, changedGroupMask >>= 1)
        {
            if ((changedGroupMask & 1) != 0)
            {
                groups[i].RaiseRemoved(entity, componentIndex, component);
            }
        }
    }

    internal void OnComponentReplaced(Entity entity, int componentIndex, IComponent oldComponent, IComponent newComponent)
    {
        var groups = _groupsByKind[componentIndex];

        // Groups that are created by the event handlers below already contain the new component.
        var groupCount = groups.Count;
        for (var i = 0; i < groupCount; i++)
        {
            if (groups[i].Contains(entity))
            {
                groups[i].RaiseReplaced(entity, componentIndex, oldComponent, newComponent);
            }
        }
    }

    /// <summary>Adds the entity to groups or removes it from them. Returns a bit mask of the positions of the changed groups.</summary>
    private static ulong UpdateGroups(List<Group> groups, Entity entity)
    {
        ulong changedGroupMask = 0;
        for (var i = 0; i < groups.Count; i++)
        {
            if (groups[i].UpdateMembership(entity))
            {
                changedGroupMask |= 1ul << i;
            }
        }

        return changedGroupMask;
    }
}
