namespace Nexo;

/// <summary>Manages all scene objects and runs the callbacks of their components.</summary>
public static class Scene
{
    /// <summary>The objects without a parent, in drawing order.</summary>
    public static IReadOnlyList<SceneObject> Roots => RootList;

    /// <summary>A number that increases with every change of the object tree, its components or their activity. Used to invalidate caches.</summary>
    public static int Version { get; private set; }

    internal static List<SceneObject> RootList => Own.Roots;

    private static State Own => Stage.Current.Scene;

    /// <summary>Loads a new scene. All objects are destroyed except those that are kept across scenes.</summary>
    public static void Load(Action build)
    {
        foreach (var root in RootList.ToArray())
        {
            if (!root.IsKept)
            {
                root.DestroyNow();
            }
        }

        Time.BeginScene();
        build();
    }

    public static SceneObject? Find(string name) => FindIn(RootList, name);

    /// <summary>Returns all active components of a type, in the order of their creation.</summary>
    public static List<T> All<T>()
        where T : class
    {
        var found = new List<T>();
        foreach (var component in Own.Components)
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
        var own = Own;
        own.Components.Add(component);
        own.Unstarted.Add(component);
        Changed();
        if ((component.Overridden & Component.Callbacks.Update) != 0)
        {
            own.Updated.Add(component);
        }

        if ((component.Overridden & Component.Callbacks.LateUpdate) != 0)
        {
            own.LateUpdated.Add(component);
        }
    }

    /// <summary>Notifies the scene that a component has been destroyed, so that the component lists are cleaned up.</summary>
    internal static void Gone() => Own.HasGone = true;

    internal static void Discard(SceneObject destroyed) => Own.DestroyedObjects.Add(destroyed);

    internal static void Discard(Component removed) => Own.DestroyedComponents.Add(removed);

    /// <summary>Calls the start callbacks of new components. Components that are created by these callbacks start in the next frame.</summary>
    internal static void StartNew()
    {
        var unstarted = Own.Unstarted;
        var count = unstarted.Count;
        if (count == 0)
        {
            return;
        }

        for (var i = 0; i < count; i++)
        {
            if (unstarted[i].IsActive)
            {
                unstarted[i].RunStart();
            }
        }

        unstarted.RemoveAll(static c => c.IsStarted || c.IsRemoved);
    }

    internal static void Update()
    {
        var updated = Own.Updated;
        for (int i = 0, count = updated.Count; i < count; i++)
        {
            var component = updated[i];
            if (component.IsActive && component.IsStarted)
            {
                component.RunUpdate();
            }
        }
    }

    internal static void LateUpdate()
    {
        var updated = Own.LateUpdated;
        for (int i = 0, count = updated.Count; i < count; i++)
        {
            var component = updated[i];
            if (component.IsActive && component.IsStarted)
            {
                component.RunLateUpdate();
            }
        }
    }

    internal static void RemoveDestroyed()
    {
        var own = Own;
        for (var i = 0; i < own.DestroyedComponents.Count; i++)
        {
            own.DestroyedComponents[i].Object.Forget(own.DestroyedComponents[i]);
        }

        own.DestroyedComponents.Clear();
        for (var i = 0; i < own.DestroyedObjects.Count; i++)
        {
            own.DestroyedObjects[i].RunDestroyed();
        }

        own.DestroyedObjects.Clear();
        if (own.HasGone)
        {
            own.HasGone = false;
            own.Components.RemoveAll(static c => c.IsRemoved);
            own.Unstarted.RemoveAll(static c => c.IsRemoved);
            own.Updated.RemoveAll(static c => c.IsRemoved);
            own.LateUpdated.RemoveAll(static c => c.IsRemoved);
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
        foreach (var component in Own.Components.ToArray())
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

    /// <summary>The objects and components of one stage.</summary>
    internal sealed class State
    {
        public List<SceneObject> Roots { get; } = [];

        public List<SceneObject> DestroyedObjects { get; } = [];

        public List<Component> DestroyedComponents { get; } = [];

        public List<Component> Components { get; } = [];

        public List<Component> Unstarted { get; } = [];

        public List<Component> Updated { get; } = [];

        public List<Component> LateUpdated { get; } = [];

        /// <summary>Whether a component has been destroyed since the last clean-up.</summary>
        public bool HasGone { get; set; }
    }
}
