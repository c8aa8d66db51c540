namespace Nexo;

/// <summary>All objects that exist, and the frames of their components.</summary>
public static class Scene
{
    private static readonly List<SceneObject> DestroyedObjects = [];
    private static readonly List<Component> DestroyedComponents = [];
    private static readonly List<Component> Components = [];
    private static readonly List<Component> Unstarted = [];
    private static readonly List<Component> Updated = [];
    private static readonly List<Component> LateUpdated = [];
    private static bool _hasGone;

    static Scene() => ProcessState.OnReset(Reset);

    /// <summary>The objects without a parent, in drawing order.</summary>
    public static IReadOnlyList<SceneObject> Roots => RootList;

    /// <summary>Grows with every change of the tree, of its components or of what is active in it; who caches an order compares it.</summary>
    public static int Version { get; private set; }

    internal static List<SceneObject> RootList { get; } = [];

    /// <summary>Destroys all objects that are not kept and builds the next scene.</summary>
    public static void Load(Action build)
    {
        foreach (var root in RootList.ToArray())
        {
            if (!root.IsKept)
            {
                root.DestroyNow();
            }
        }

        Time.SceneLoadedAt = Time.ExactRealTime;
        build();
    }

    public static SceneObject? Find(string name) => FindIn(RootList, name);

    /// <summary>All active components of a kind, in order of creation.</summary>
    public static List<T> All<T>()
        where T : class
    {
        var found = new List<T>();
        foreach (var component in Components)
        {
            if (component.IsActive && component is T match)
            {
                found.Add(match);
            }
        }

        return found;
    }

    internal static void Add(SceneObject created)
    {
        RootList.Add(created);
        Changed();
    }

    internal static void Changed() => Version++;

    internal static void Register(Component component)
    {
        Components.Add(component);
        Unstarted.Add(component);
        Changed();
        if ((component.Overridden & Component.Callbacks.Update) != 0)
        {
            Updated.Add(component);
        }

        if ((component.Overridden & Component.Callbacks.LateUpdate) != 0)
        {
            LateUpdated.Add(component);
        }
    }

    /// <summary>A component has ended and will be left out from the next clean-up on.</summary>
    internal static void Gone() => _hasGone = true;

    internal static void Discard(SceneObject destroyed) => DestroyedObjects.Add(destroyed);

    internal static void Discard(Component removed) => DestroyedComponents.Add(removed);

    /// <summary>Start callbacks of components that exist by now; those that a start callback creates wait for the next frame.</summary>
    internal static void StartNew()
    {
        var count = Unstarted.Count;
        if (count == 0)
        {
            return;
        }

        for (var i = 0; i < count; i++)
        {
            if (Unstarted[i].IsActive)
            {
                Unstarted[i].RunStart();
            }
        }

        Unstarted.RemoveAll(static c => c.IsStarted || c.IsRemoved);
    }

    internal static void Update()
    {
        for (int i = 0, count = Updated.Count; i < count; i++)
        {
            var component = Updated[i];
            if (component.IsActive && component.IsStarted)
            {
                component.RunUpdate();
            }
        }
    }

    internal static void LateUpdate()
    {
        for (int i = 0, count = LateUpdated.Count; i < count; i++)
        {
            var component = LateUpdated[i];
            if (component.IsActive && component.IsStarted)
            {
                component.RunLateUpdate();
            }
        }
    }

    internal static void RemoveDestroyed()
    {
        for (var i = 0; i < DestroyedComponents.Count; i++)
        {
            DestroyedComponents[i].Object.Forget(DestroyedComponents[i]);
        }

        DestroyedComponents.Clear();
        for (var i = 0; i < DestroyedObjects.Count; i++)
        {
            DestroyedObjects[i].RunDestroyed();
        }

        DestroyedObjects.Clear();
        if (_hasGone)
        {
            _hasGone = false;
            Components.RemoveAll(static c => c.IsRemoved);
            Unstarted.RemoveAll(static c => c.IsRemoved);
            Updated.RemoveAll(static c => c.IsRemoved);
            LateUpdated.RemoveAll(static c => c.IsRemoved);
        }
    }

    internal static void Pause(bool paused) => ForEach(c => c.RunPause(paused));

    internal static void Focus(bool focused) => ForEach(c => c.RunFocus(focused));

    internal static void Quit() => ForEach(static c => c.RunQuit());

    internal static void DestroyAll()
    {
        foreach (var root in RootList.ToArray())
        {
            root.DestroyNow();
        }

        RemoveDestroyed();
    }

    private static void ForEach(Action<Component> callback)
    {
        foreach (var component in Components.ToArray())
        {
            if (component.IsActive)
            {
                callback(component);
            }
        }
    }

    private static SceneObject? FindIn(IReadOnlyList<SceneObject> objects, string name)
    {
        for (var i = 0; i < objects.Count; i++)
        {
            var candidate = objects[i];
            if (!candidate.IsAlive || !candidate.ActiveInHierarchy)
            {
                continue;
            }

            if (candidate.Name == name)
            {
                return candidate;
            }

            if (FindIn(candidate.Children, name) is { } below)
            {
                return below;
            }
        }

        return null;
    }

    private static void Reset()
    {
        RootList.Clear();
        Components.Clear();
        Unstarted.Clear();
        Updated.Clear();
        LateUpdated.Clear();
        DestroyedObjects.Clear();
        DestroyedComponents.Clear();
        _hasGone = false;
    }
}
