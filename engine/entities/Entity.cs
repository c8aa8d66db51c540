using System.Numerics;

namespace Nexo.Entities;

/// <summary>An object of the entity component system, with at most one component of each kind. Destroyed entities are not reused.</summary>
public sealed class Entity
{
    private readonly IComponent?[] _components;
    private readonly List<object> _owners = [];
    private int[] _positionsInGroups;

    internal Entity(Pool pool, int creationIndex)
    {
        Pool = pool;
        CreationIndex = creationIndex;
        _components = new IComponent?[pool.TotalComponents];
        _positionsInGroups = new int[pool.GroupCount];
    }

    public Pool Pool { get; }

    public int CreationIndex { get; }

    /// <summary>Whether the entity still exists. False after its destruction.</summary>
    public bool IsEnabled { get; private set; } = true;

    /// <summary>The number of owners that have retained this entity.</summary>
    public int RetainCount => _owners.Count;

    /// <summary>The kinds of components that the entity has, as a bit mask of component indices.</summary>
    internal ulong ComponentMask { get; private set; }

    internal int IndexInPool { get; set; }

    /// <summary>Whether the destruction of the entity has started.</summary>
    internal bool IsBeingDestroyed { get; set; }

    public bool Has(int componentIndex) => (ComponentMask & (1ul << componentIndex)) != 0;

    public IComponent Get(int componentIndex) => _components[componentIndex]
        ?? throw CreateException(
            $"Cannot get component '{Pool.GetComponentName(componentIndex)}' from {this}!",
            "The entity has no such component. Call Has first.");

    public Entity Add(int componentIndex, IComponent component)
    {
        VerifyEnabled("add", componentIndex);
        if (Has(componentIndex))
        {
            throw CreateException(
                $"Cannot add component '{Pool.GetComponentName(componentIndex)}' to {this}!",
                "The entity already has this component. Use Replace instead.");
        }

        ComponentMask |= 1ul << componentIndex;
        _components[componentIndex] = component;
        Pool.OnComponentAdded(this, componentIndex, component);
        return this;
    }

    /// <summary>
    /// Replaces a component, or adds the component if the entity has none. When a component is replaced, groups raise events for a removal,
    /// an addition and an update.
    /// </summary>
    public Entity Replace(int componentIndex, IComponent component)
    {
        VerifyEnabled("replace", componentIndex);
        if (!Has(componentIndex))
        {
            return Add(componentIndex, component);
        }

        var oldComponent = _components[componentIndex]!;
        _components[componentIndex] = component;
        Pool.OnComponentReplaced(this, componentIndex, oldComponent, component);
        if (oldComponent != component)
        {
            Pool.Recycle(componentIndex, oldComponent);
        }

        return this;
    }

    public Entity Remove(int componentIndex)
    {
        VerifyEnabled("remove", componentIndex);
        if (!Has(componentIndex))
        {
            throw CreateException(
                $"Cannot remove component '{Pool.GetComponentName(componentIndex)}' from {this}!",
                "The entity has no such component. Call Has first.");
        }

        RemoveComponent(componentIndex);
        return this;
    }

    /// <summary>Registers an owner that uses this entity. Each owner can retain an entity only once.</summary>
    public void Retain(object owner)
    {
        if (_owners.Contains(owner))
        {
            throw CreateException($"Cannot retain {this}!", $"{owner} has already retained the entity.");
        }

        _owners.Add(owner);
    }

    public void Release(object owner)
    {
        if (!_owners.Remove(owner))
        {
            throw CreateException($"Cannot release {this}!", $"{owner} has not retained the entity.");
        }
    }

    public override string ToString()
    {
        var componentNames = Enumerable.Range(0, _components.Length).Where(Has).Select(Pool.GetComponentName);
        return $"Entity_{CreationIndex}({string.Join(", ", componentNames)})";
    }

    internal void Destroy()
    {
        while (ComponentMask != 0)
        {
            RemoveComponent(BitOperations.TrailingZeroCount(ComponentMask));
        }

        IsEnabled = false;
    }

    /// <summary>Returns the position in a group's list plus 1, or 0 if the entity is not in the group.</summary>
    internal int GetPositionIn(int groupIndex) => groupIndex < _positionsInGroups.Length ? _positionsInGroups[groupIndex] : 0;

    internal void SetPositionIn(int groupIndex, int position)
    {
        if (groupIndex >= _positionsInGroups.Length)
        {
            Array.Resize(ref _positionsInGroups, Math.Max(Pool.GroupCount, groupIndex + 1));
        }

        _positionsInGroups[groupIndex] = position;
    }

    private static EntityException CreateException(string message, string hint) => new(message, hint);

    private void RemoveComponent(int componentIndex)
    {
        var removedComponent = _components[componentIndex]!;
        ComponentMask &= ~(1ul << componentIndex);
        _components[componentIndex] = null;
        Pool.OnComponentRemoved(this, componentIndex, removedComponent);
        Pool.Recycle(componentIndex, removedComponent);
    }

    private void VerifyEnabled(string operation, int componentIndex)
    {
        if (!IsEnabled)
        {
            throw CreateException(
                $"Cannot {operation} component '{Pool.GetComponentName(componentIndex)}': {this} was destroyed!",
                "Do not use entities after their destruction.");
        }
    }
}
