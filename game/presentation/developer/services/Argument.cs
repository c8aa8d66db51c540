using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Base class of the values that the developer console passes to a service method. Each value is for a parameter, or for a part of one.
/// </summary>
/// <param name="name">The name of the parameter or property.</param>
internal abstract class Argument(string name)
{
    public string Name => name;

    /// <summary>
    /// Whether the developer has entered nothing. If all parts of an object are empty, null is passed instead of the object.
    /// </summary>
    public abstract bool IsEmpty { get; }

    /// <summary>Returns the value that is passed to the operation.</summary>
    public abstract object? Read();

    /// <summary>Creates the input fields for this argument.</summary>
    public abstract IEnumerable<SceneObject?> Build();
}
