using System.Numerics;

namespace Nexo.Entities;

/// <summary>A thing of the entity world: one slot for each component kind. It is usable until it is destroyed and never used again.</summary>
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

    /// <summary>False once destroyed.</summary>
    public bool IsEnabled { get; private set; } = true;

    /// <summary>How many owners hold on to this entity.</summary>
    public int RetainCount => _owners.Count;

    /// <summary>The present kinds, one bit for each index.</summary>
    internal ulong Kinds { get; private set; }

    internal int PlaceInPool { get; set; }

    /// <summary>True from the beginning of its destruction on.</summary>
    internal bool IsEnding { get; set; }

    public bool Has(int index) => (Kinds & (1ul << index)) != 0;

    public IComponent Get(int index) => _components[index] ?? throw Misuse($"Cannot get component '{Pool.NameOf(index)}' from {this}!", "It has none; ask before you get it.");

    public Entity Add(int index, IComponent component)
    {
        DemandEnabled("add", index);
        if (Has(index))
        {
            throw Misuse($"Cannot add component '{Pool.NameOf(index)}' to {this}!", "It already has one; replace it instead.");
        }

        Kinds |= 1ul << index;
        _components[index] = component;
        Pool.Added(this, index, component);
        return this;
    }

    /// <summary>Puts a component in the place of the old one, or adds it. Groups see a removal, an addition and an update.</summary>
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
            throw Misuse($"Cannot remove component '{Pool.NameOf(index)}' from {this}!", "It has none; ask before you remove it.");
        }

        RemoveExisting(index);
        return this;
    }

    /// <summary>Notes that somebody holds on to this entity; each owner can do so once.</summary>
    public void Retain(object owner)
    {
        if (_owners.Contains(owner))
        {
            throw Misuse($"Cannot retain {this}!", $"{owner} holds it already.");
        }

        _owners.Add(owner);
    }

    public void Release(object owner)
    {
        if (!_owners.Remove(owner))
        {
            throw Misuse($"Cannot release {this}!", $"{owner} does not hold it.");
        }
    }

    public override string ToString() =>
        $"Entity_{CreationIndex}({string.Join(", ", Enumerable.Range(0, _components.Length).Where(Has).Select(Pool.NameOf))})";

    internal void Destroy()
    {
        while (Kinds != 0)
        {
            RemoveExisting(BitOperations.TrailingZeroCount(Kinds));
        }

        IsEnabled = false;
    }

    /// <summary>One more than the place in the group's list, 0 when not in it.</summary>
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
            throw Misuse($"Cannot {operation} component '{Pool.NameOf(index)}': {this} was destroyed!", "Do not keep entities beyond their end.");
        }
    }
}
