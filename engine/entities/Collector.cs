namespace Nexo.Entities;

[Flags]
public enum GroupEvents
{
    Added = 1,
    Removed = 2,
    AddedOrRemoved = 3,
}

/// <summary>Collects the entities that are added to a group, removed from it, or both, in the order of these changes.</summary>
/// <remarks>An entity that changes repeatedly is collected only once until the collector is cleared.</remarks>
public sealed class Collector
{
    private readonly Group _group;
    private readonly GroupEvents _events;
    private readonly HashSet<Entity> _collected = [];
    private bool _isActive;

    public Collector(Group group, GroupEvents events)
    {
        _group = group;
        _events = events;
        Activate();
    }

    public List<Entity> Entities { get; } = [];

    public int Count => Entities.Count;

    public void Activate()
    {
        if (_isActive)
        {
            return;
        }

        _isActive = true;
        if (_events.HasFlag(GroupEvents.Added))
        {
            _group.Added += Collect;
        }

        if (_events.HasFlag(GroupEvents.Removed))
        {
            _group.Removed += Collect;
        }
    }

    /// <summary>Stops collecting and clears the collected entities.</summary>
    public void Deactivate()
    {
        _isActive = false;
        _group.Added -= Collect;
        _group.Removed -= Collect;
        Clear();
    }

    public void Clear()
    {
        Entities.Clear();
        _collected.Clear();
    }

    private void Collect(Entity entity, int index, IComponent component)
    {
        if (_collected.Add(entity))
        {
            Entities.Add(entity);
        }
    }
}
