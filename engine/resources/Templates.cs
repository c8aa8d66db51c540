namespace Nexo;

/// <summary>Functions that create scene objects, registered by path.</summary>
/// <remarks>
/// Each instance is created from scratch, so references between its objects never point to another instance. The components of objects that
/// were created with <see cref="Ui"/> or <see cref="WorldObject"/> start after the instance has been added to its parent.
/// </remarks>
public static class Templates
{
    private static readonly Dictionary<string, Func<SceneObject>> Builders = new(StringComparer.Ordinal);

    static Templates() => StaticState.OnReset(Builders.Clear);

    /// <summary>Registers a template. An existing template with the same path is replaced.</summary>
    public static void Add(string path, Func<SceneObject> build) => Builders[path] = build;

    /// <summary>Returns the template with the given path, or null.</summary>
    public static Func<SceneObject>? Find(string path) => Builders.GetValueOrDefault(path);

    /// <summary>Creates an instance of a template, at the root of the scene or below a parent.</summary>
    public static SceneObject Instantiate(string path, SceneObject? parent = null)
    {
        var template = Find(path) ?? throw new ArgumentException($"There is no template '{path}'.", nameof(path));
        return Instantiate(template, parent);
    }

    /// <inheritdoc cref="Instantiate(string, SceneObject?)"/>
    public static SceneObject Instantiate(Func<SceneObject> template, SceneObject? parent = null)
    {
        var instance = template();
        if (parent != null)
        {
            instance.SetParent(parent);
        }

        instance.AddToScene();
        return instance;
    }
}
