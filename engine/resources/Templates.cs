namespace Nexo;

/// <summary>Builders of scene objects under the paths by which they are asked for. Each instance is built anew, so references inside it point into it.</summary>
public static class Templates
{
    private static readonly Dictionary<string, Func<SceneObject>> Builders = new(StringComparer.Ordinal);

    static Templates() => ProcessState.OnReset(Builders.Clear);

    /// <summary>Offers a template; a second one under the same path replaces the first.</summary>
    public static void Add(string path, Func<SceneObject> build) => Builders[path] = build;

    public static bool Has(string path) => Builders.ContainsKey(path);

    /// <summary>An active copy of a template, at the root or under a parent.</summary>
    public static SceneObject Instantiate(string path, SceneObject? parent = null)
    {
        if (!Builders.TryGetValue(path, out var build))
        {
            throw new ArgumentException($"There is no template '{path}'.", nameof(path));
        }

        var instance = build();
        if (parent != null)
        {
            instance.SetParent(parent);
        }

        return instance;
    }
}
