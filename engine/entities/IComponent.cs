namespace Nexo.Entities;

/// <summary>A component that holds part of an entity's data. Pools reuse removed components.</summary>
public interface IComponent;

/// <summary>A component without data that only marks an entity. All entities share the same instance.</summary>
public interface IFlagComponent : IComponent;

/// <summary>Thrown when the entity component system is used incorrectly. The message includes a hint.</summary>
public sealed class EntityException(string message, string hint) : Exception($"{message}\n{hint}");
