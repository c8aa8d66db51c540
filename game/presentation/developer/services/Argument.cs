using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What a developer fills in for a parameter of an operation, or for a part of it.</summary>
/// <param name="name">As the operation calls it.</param>
internal abstract class Argument(string name)
{
    public string Name => name;

    /// <summary>Whether nothing was filled in that would make an optional argument worth giving.</summary>
    public abstract bool IsEmpty { get; }

    /// <summary>The value to call the operation with.</summary>
    public abstract object? Read();

    /// <summary>The lines in which it is filled in.</summary>
    public abstract IEnumerable<SceneObject?> Build();
}
