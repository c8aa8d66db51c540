namespace Nexo;

/// <summary>Manages all scene objects and runs the callbacks of their components.</summary>
public static class Scene
{
    /// <summary>The objects without a parent, in drawing order.</summary>
    public static IReadOnlyList<SceneObject> Roots => RootList;

    /// <summary>
    /// A number that increases with every change of the object tree, its components or their activity. Used to invalidate caches.
    /// </summary>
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
        var state = Own;
        state.Components.Add(component);
        state.Unstarted.Add(component);
        Changed();
        if ((component.Overridden & Component.Callbacks.Update) != 0)
        {
            state.Updated.Add(component);
        }

        if ((component.Overridden & Component.Callbacks.LateUpdate) != 0)
        {
            state.LateUpdated.Add(component);
        }
    }

    /// <summary>Notifies the scene that a component has been destroyed, so that the component lists are cleaned up.</summary>
    internal static void Gone() => Own.HasGone = true;

    internal static void Discard(SceneObject destroyed) => Own.DestroyedObjects.Add(destroyed);

    internal static void Discard(Component removed) => Own.DestroyedComponents.Add(removed);

    /// <summary>
    /// Calls the start callbacks of new components. Components that are created by these callbacks start in the next frame.
    /// </summary>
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

        unstarted.RemoveAll(static component => component.IsStarted || component.IsRemoved);
    }

    internal static void Update()
    {
        // Components that are created by the callbacks are updated from the next frame on.
        var components = Own.Updated;
        var count = components.Count;
        for (var i = 0; i < count; i++)
        {
            var component = components[i];
            if (component.IsActive && component.IsStarted)
            {
                component.RunUpdate();
            }
        }
    }

    internal static void LateUpdate()
    {
        var components = Own.LateUpdated;
        var count = components.Count;
        for (var i = 0; i < count; i++)
        {
            var component = components[i];
            if (component.IsActive && component.IsStarted)
            {
                component.RunLateUpdate();
            }
        }
    }

    internal static void RemoveDestroyed()
    {
        var state = Own;
        for (var i = 0; i < state.DestroyedComponents.Count; i++)
        {
            var component = state.DestroyedComponents[i];
            component.Object.Forget(component);
        }

        state.DestroyedComponents.Clear();
        for (var i = 0; i < state.DestroyedObjects.Count; i++)
        {
            state.DestroyedObjects[i].RunDestroyed();
        }

        state.DestroyedObjects.Clear();
        if (state.HasGone)
        {
            state.HasGone = false;
            state.Components.RemoveAll(static component => component.IsRemoved);
            state.Unstarted.RemoveAll(static component => component.IsRemoved);
            state.Updated.RemoveAll(static component => component.IsRemoved);
            state.LateUpdated.RemoveAll(static component => component.IsRemoved);
        }
    }

    internal static void Pause(bool paused) => ForEach(component => component.RunPause(paused));

    internal static void Focus(bool focused) => ForEach(component => component.RunFocus(focused));

    internal static void Quit() => ForEach(static component => component.RunQuit());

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

            var found = FindIn(candidate.Children, name);
            if (found != null)
            {
                return found;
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
