using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The input for a parameter of an operation, or for a part of such a parameter.</summary>
/// <param name="name">The name of the parameter or property.</param>
internal abstract class Argument(string name)
{
    public string Name => name;

    /// <summary>Whether the developer has entered nothing. Optional arguments can then be left out.</summary>
    public abstract bool IsEmpty { get; }

    /// <summary>Returns the value that is passed to the operation.</summary>
    public abstract object? Read();

    /// <summary>Creates the input fields for this argument.</summary>
    public abstract IEnumerable<SceneObject?> Build();
}
