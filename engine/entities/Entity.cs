using System.Numerics;

namespace Nexo.Entities;

/// <summary>An object of the entity component system, with at most one component of each kind. Destroyed entities are not reused.</summary>
public sealed class Entity
{
    private readonly IComponent?[] _components;
    private readonly List<object> _owners = [];
    private int[] _places;

    internal Entity(Pool pool, int creationIndex)
    {
        Pool = pool;
        CreationIndex = creationIndex;
        _components = new IComponent?[pool.TotalComponents];
        _places = new int[pool.GroupCount];
    }

    public Pool Pool { get; }

    public int CreationIndex { get; }

    /// <summary>Whether the entity still exists. False after its destruction.</summary>
    public bool IsEnabled { get; private set; } = true;

    /// <summary>The number of owners that have retained this entity.</summary>
    public int RetainCount => _owners.Count;

    /// <summary>The kinds of components that the entity has, as a bit mask of component indices.</summary>
    internal ulong Kinds { get; private set; }

    internal int PlaceInPool { get; set; }

    /// <summary>Whether the destruction of the entity has started.</summary>
    internal bool IsEnding { get; set; }

    public bool Has(int index) => (Kinds & (1ul << index)) != 0;

    public IComponent Get(int index) => _components[index]
        ?? throw Misuse($"Cannot get component '{Pool.NameOf(index)}' from {this}!", "The entity has no such component. Call Has first.");

    public Entity Add(int index, IComponent component)
    {
        DemandEnabled("add", index);
        if (Has(index))
        {
            throw Misuse(
                $"Cannot add component '{Pool.NameOf(index)}' to {this}!",
                "The entity already has this component. Use Replace instead.");
        }

        Kinds |= 1ul << index;
        _components[index] = component;
        Pool.Added(this, index, component);
        return this;
    }

    /// <summary>
    /// Replaces a component, or adds the component if the entity has none. Groups raise events for a removal, an addition and an update.
    /// </summary>
    public Entity Replace(int index, IComponent component)
    {
        DemandEnabled("replace", index);
        if (!Has(index))
        {
            return Add(index, component);
        }

        var old = _components[index]!;
        _components[index] = component;
        Pool.Replaced(this, index, old, component);
        if (old != component)
        {
            Pool.Recycle(index, old);
        }

        return this;
    }

    public Entity Remove(int index)
    {
        DemandEnabled("remove", index);
        if (!Has(index))
        {
            throw Misuse(
                $"Cannot remove component '{Pool.NameOf(index)}' from {this}!",
                "The entity has no such component. Call Has first.");
        }

        RemoveExisting(index);
        return this;
    }

    /// <summary>Registers an owner that uses this entity. Each owner can retain an entity only once.</summary>
    public void Retain(object owner)
    {
        if (_owners.Contains(owner))
        {
            throw Misuse($"Cannot retain {this}!", $"{owner} has already retained the entity.");
        }

        _owners.Add(owner);
    }

    public void Release(object owner)
    {
        if (!_owners.Remove(owner))
        {
            throw Misuse($"Cannot release {this}!", $"{owner} has not retained the entity.");
        }
    }

    public override string ToString()
    {
        var componentNames = Enumerable.Range(0, _components.Length).Where(Has).Select(Pool.NameOf);
        return $"Entity_{CreationIndex}({string.Join(", ", componentNames)})";
    }

    internal void Destroy()
    {
        while (Kinds != 0)
        {
            RemoveExisting(BitOperations.TrailingZeroCount(Kinds));
        }

        IsEnabled = false;
    }

    /// <summary>Returns the position in a group's list plus 1, or 0 if the entity is not in the group.</summary>
    internal int PlaceIn(int group) => group < _places.Length ? _places[group] : 0;

    internal void SetPlaceIn(int group, int place)
    {
        if (group >= _places.Length)
        {
            Array.Resize(ref _places, Math.Max(Pool.GroupCount, group + 1));
        }

        _places[group] = place;
    }

    private static EntityException Misuse(string message, string hint) => new(message, hint);

    private void RemoveExisting(int index)
    {
        var old = _components[index]!;
        Kinds &= ~(1ul << index);
        _components[index] = null;
        Pool.Removed(this, index, old);
        Pool.Recycle(index, old);
    }

    private void DemandEnabled(string operation, int index)
    {
        if (!IsEnabled)
        {
            throw Misuse(
                $"Cannot {operation} component '{Pool.NameOf(index)}': {this} was destroyed!",
                "Do not use entities after their destruction.");
        }
    }
}
