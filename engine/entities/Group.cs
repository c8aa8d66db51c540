namespace Nexo.Entities;

/// <summary>All entities that meet the conditions of a matcher. The group is updated automatically.</summary>
public sealed class Group
{
    /// <summary>The maximum length at which removing an entity never compacts the list of members.</summary>
    private const int MaxUncompactedLength = 32;

    private readonly int _groupIndex;
    private readonly List<Entity?> _members = [];
    private Entity[]? _entities = [];

    internal Group(Matcher matcher, int index)
    {
        Matcher = matcher;
        _groupIndex = index;
    }

    /// <summary>
    /// Raised when an entity has been added to the group or one of its matched components has been replaced. The arguments are the entity,
    /// the component index and the new component.
    /// </summary>
    public event Action<Entity, int, IComponent>? Added;

    /// <summary>
    /// Raised when an entity has been removed from the group or one of its matched components has been replaced. The arguments are the
    /// entity, the component index and the old component.
    /// </summary>
    public event Action<Entity, int, IComponent>? Removed;

    /// <summary>
    /// Raised when a matched component has been replaced. The arguments are the entity, the component index, the old component and the new
    /// component.
    /// </summary>
    public event Action<Entity, int, IComponent, IComponent>? Updated;

    public Matcher Matcher { get; }

    public int Count { get; private set; }

    /// <summary>
    /// The entities in the order in which they were added. Changing the group creates a new array and leaves the old one unchanged.
    /// </summary>
    public Entity[] Entities => _entities ??= CreateArray();

    /// <summary>The only entity in the group, or null if the group is empty. Throws an exception if there are several.</summary>
    public Entity? SingleEntity => Count switch
    {
        0 => null,
        1 => Entities[0],
        _ => throw new EntityException($"Cannot get the single entity of {this}!", $"The group contains {Count} entities."),
    };

    public bool Contains(Entity entity) => entity.GetPositionIn(_groupIndex) > 0;

    public override string ToString() => $"Group({Matcher})";

    /// <summary>Adds or removes an entity, depending on its current components. Returns whether the group has changed.</summary>
    internal bool UpdateMembership(Entity entity)
    {
        var matches = Matcher.Matches(entity.ComponentMask);

        // Positions start at 1. 0 means that the entity is not a member.
        var position = entity.GetPositionIn(_groupIndex);
        var isMember = position > 0;
        if (matches == isMember)
        {
            return false;
        }

        if (matches)
        {
            _members.Add(entity);
            entity.SetPositionIn(_groupIndex, _members.Count);
            Count++;
        }
        else
        {
            _members[position - 1] = null;
            entity.SetPositionIn(_groupIndex, 0);
            Count--;

            // The gaps are only removed here if they outnumber the entities, because this changes all positions.
            if (_members.Count > MaxUncompactedLength && _members.Count > 2 * Count)
            {
                Compact();
            }
        }

        _entities = null;
        return true;
    }

    internal void RaiseAdded(Entity entity, int componentIndex, IComponent component) => Added?.Invoke(entity, componentIndex, component);

    internal void RaiseRemoved(Entity entity, int componentIndex, IComponent component) => Removed?.Invoke(entity, componentIndex, component);

    internal void RaiseReplaced(Entity entity, int componentIndex, IComponent oldComponent, IComponent newComponent)
    {
        Removed?.Invoke(entity, componentIndex, oldComponent);
        Added?.Invoke(entity, componentIndex, newComponent);
        Updated?.Invoke(entity, componentIndex, oldComponent, newComponent);
    }

    internal void RemoveEventHandlers()
    {
        Added = null;
        Removed = null;
        Updated = null;
    }

    private Entity[] CreateArray()
    {
        Compact();
        return [.. _members!];
    }

    private void Compact()
    {
        if (_members.Count == Count)
        {
            return;
        }

        _members.RemoveAll(static member => member == null);

        // Positions start at 1.
        for (var i = 0; i < _members.Count; i++)
        {
            _members[i]!.SetPositionIn(_groupIndex, i + 1);
        }
    }
}
