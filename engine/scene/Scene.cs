namespace Nexo;

/// <summary>Manages all scene objects and runs the callbacks of their components.</summary>
public static class Scene
{
    /// <summary>The objects without a parent, in drawing order.</summary>
    public static IReadOnlyList<SceneObject> Roots => RootList;

    /// <summary>
    /// A number that increases whenever objects are added, removed, moved within the object tree, activated or deactivated, whenever
    /// components are created, and whenever a layer or the drawing order changes. Used to invalidate caches.
    /// </summary>
    /// <remarks>
    /// Disabling or removing a component does not always change the number, so caches must check <see cref="Component.IsActive"/>.
    /// </remarks>
    public static int Version { get; private set; }

    internal static List<SceneObject> RootList => CurrentState.Roots;

    private static State CurrentState => Stage.Current.Scene;

    /// <summary>Loads a new scene. All objects are destroyed except those that are kept across scenes.</summary>
    public static void Load(Action buildScene)
    {
        foreach (var root in RootList.ToArray())
        {
            if (!root.IsKeptAcrossScenes)
            {
                root.DestroyNow();
            }
        }

        Time.BeginScene();
        buildScene();
    }

    public static SceneObject? Find(string name) => FindActiveIn(RootList, name);

    /// <summary>Returns all active components of a type, in the order of their creation.</summary>
    public static List<T> FindAll<T>()
        where T : class
    {
        var activeComponents = new List<T>();
        foreach (var component in CurrentState.Components)
        {
            if (component.IsActive && component is T match)
            {
                activeComponents.Add(match);
            }
        }

        return activeComponents;
    }

    internal static void Add(SceneObject created)
    {
        RootList.Add(created);
        MarkChanged();
    }

    internal static void MarkChanged() => Version++;

    internal static void Register(Component component)
    {
        var state = CurrentState;
        state.Components.Add(component);
        state.UnstartedComponents.Add(component);
        MarkChanged();
        if ((component.OverriddenCallbacks & Component.Callbacks.Update) != 0)
        {
            state.ComponentsToUpdate.Add(component);
        }

        if ((component.OverriddenCallbacks & Component.Callbacks.LateUpdate) != 0)
        {
            state.ComponentsToLateUpdate.Add(component);
        }
    }

    /// <summary>Notifies the scene that a component has been destroyed, so that the component lists are cleaned up.</summary>
    internal static void OnComponentDestroyed() => CurrentState.HasDestroyedComponents = true;

    internal static void DestroyAtEndOfFrame(SceneObject destroyed) => CurrentState.DestroyedObjects.Add(destroyed);

    internal static void DestroyAtEndOfFrame(Component removed) => CurrentState.DestroyedComponents.Add(removed);

    /// <summary>
    /// Calls the start callbacks of new components. Components that are created by these callbacks start with the next call.
    /// </summary>
    internal static void StartNewComponents()
    {
        var unstarted = CurrentState.UnstartedComponents;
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
        var components = CurrentState.ComponentsToUpdate;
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
        // Components that are created by the callbacks are updated from the next frame on.
        var components = CurrentState.ComponentsToLateUpdate;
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
        var state = CurrentState;
        for (var i = 0; i < state.DestroyedComponents.Count; i++)
        {
            var component = state.DestroyedComponents[i];
            component.Object.RemoveComponent(component);
        }

        state.DestroyedComponents.Clear();
        for (var i = 0; i < state.DestroyedObjects.Count; i++)
        {
            state.DestroyedObjects[i].CompleteDestruction();
        }

        state.DestroyedObjects.Clear();
        if (state.HasDestroyedComponents)
        {
            state.HasDestroyedComponents = false;
            state.Components.RemoveAll(static component => component.IsRemoved);
            state.UnstartedComponents.RemoveAll(static component => component.IsRemoved);
            state.ComponentsToUpdate.RemoveAll(static component => component.IsRemoved);
            state.ComponentsToLateUpdate.RemoveAll(static component => component.IsRemoved);
        }
    }

    internal static void NotifyPause(bool isPaused) => ForEach(component => component.RunPause(isPaused));

    internal static void NotifyFocus(bool hasFocus) => ForEach(component => component.RunFocus(hasFocus));

    internal static void NotifyQuit() => ForEach(static component => component.RunQuit());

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
        foreach (var component in CurrentState.Components.ToArray())
        {
            if (component.IsActive)
            {
                callback(component);
            }
        }
    }

    private static SceneObject? FindActiveIn(IReadOnlyList<SceneObject> objects, string name)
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

            var found = FindActiveIn(candidate.Children, name);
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

        public List<Component> UnstartedComponents { get; } = [];

        public List<Component> ComponentsToUpdate { get; } = [];

        public List<Component> ComponentsToLateUpdate { get; } = [];

        /// <summary>Whether a component has been destroyed since the last clean-up.</summary>
        public bool HasDestroyedComponents { get; set; }
    }
}
