namespace Nexo;

/// <summary>
/// Builders of scene objects under the paths by which they are asked for. Each instance is built anew, so references inside it
/// point into it. What is built with <see cref="Ui"/> or <see cref="WorldObject"/> wakes when it hangs in its place.
/// </summary>
public static class Templates
{
    private static readonly Dictionary<string, Func<SceneObject>> Builders = new(StringComparer.Ordinal);

    static Templates() => ProcessState.OnReset(Builders.Clear);

    /// <summary>Offers a template; a second one under the same path replaces the first.</summary>
    public static void Add(string path, Func<SceneObject> build) => Builders[path] = build;

    /// <summary>The template of that path, or none.</summary>
    public static Func<SceneObject>? Find(string path) => Builders.GetValueOrDefault(path);

    /// <summary>An active copy of a template, at the root or under a parent.</summary>
    public static SceneObject Instantiate(string path, SceneObject? parent = null) =>
        Instantiate(Find(path) ?? throw new ArgumentException($"There is no template '{path}'.", nameof(path)), parent);

    /// <inheritdoc cref="Instantiate(string, SceneObject?)"/>
    public static SceneObject Instantiate(Func<SceneObject> template, SceneObject? parent = null)
    {
        var instance = template();
        if (parent != null)
        {
            instance.SetParent(parent);
        }

        instance.Wake();
        return instance;
    }
}
