namespace Nexo.Entities;

/// <summary>Data on an entity. The pool uses removed components again.</summary>
public interface IComponent;

/// <summary>A component without data whose presence is the information; one instance serves all entities.</summary>
public interface IFlagComponent : IComponent;

/// <summary>A misuse of the entity world, with a hint how to do better.</summary>
public sealed class EntityException(string message, string hint) : Exception($"{message}\n{hint}");
