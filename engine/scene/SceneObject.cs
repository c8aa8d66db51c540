using System.Diagnostics.CodeAnalysis;

namespace Nexo;

/// <summary>An object in the scene with a name, a position, components and children.</summary>
/// <remarks>Inactive objects are not updated or drawn, run no coroutines and cannot be touched.</remarks>
public sealed partial class SceneObject
{
    private readonly List<Component> _components = [];
    private bool _activeSelf = true;
    private string _layer = "Default";
    private bool _isOutsideScene;

    private SceneObject(string name) => Name = name;

    public string Name { get; set; }

    /// <summary>The name of the layer. Cameras can hide layers. UI elements are on the layer "UI".</summary>
    public string Layer
    {
        get => _layer;
        set
        {
            _layer = value;
            Scene.MarkChanged();
        }
    }

    /// <summary>Whether the object exists. False as soon as <see cref="Destroy"/> has been called.</summary>
    public bool IsAlive { get; private set; } = true;

    /// <summary>Whether the object itself is active. <see cref="ActiveInHierarchy"/> also considers its parents.</summary>
    public bool ActiveSelf => _activeSelf;

    public bool ActiveInHierarchy { get; private set; } = true;

    /// <summary>Whether the object remains when <see cref="Scene.Load"/> loads another scene.</summary>
    public bool IsKeptAcrossScenes { get; private set; }

    public IReadOnlyList<Component> Components => _components;

    /// <summary>Creates an active object at the root of the scene or below a parent.</summary>
    public static SceneObject Create(string name, SceneObject? parent = null)
    {
        MainThread.VerifyAccess("SceneObject.Create");
        var sceneObject = new SceneObject(name);
        Scene.Add(sceneObject);
        if (parent != null)
        {
            sceneObject.SetParent(parent);
        }

        return sceneObject;
    }

    /// <summary>Creates an object outside the scene, so that a whole tree can be built before its components start.</summary>
    /// <remarks>The object becomes active when it gets a parent in the scene or when <see cref="AddToScene"/> is called.</remarks>
    public static SceneObject CreateOutsideScene(string name)
    {
        MainThread.VerifyAccess("SceneObject.CreateOutsideScene");
        return new SceneObject(name) { _isOutsideScene = true, ActiveInHierarchy = false };
    }

    /// <summary>Adds an object that was created with <see cref="CreateOutsideScene"/> to the root of the scene.</summary>
    public void AddToScene()
    {
        if (_isOutsideScene)
        {
            _isOutsideScene = false;
            Scene.Add(this);
            RefreshActive();
        }
    }

    /// <summary>Returns the first object with the given name that is active in the hierarchy, or null.</summary>
    public static SceneObject? Find(string name) => Scene.Find(name);

    public void SetActive(bool isActive)
    {
        if (_activeSelf != isActive)
        {
            _activeSelf = isActive;
            NotifyParentLayout();
            RefreshActive();
        }
    }

    public void KeepAcrossScenes() => IsKeptAcrossScenes = true;

    /// <summary>Adds a component. If the object is active, the component's <c>OnCreated</c> runs before this method returns.</summary>
    public T Add<T>()
        where T : Component, new() => Add(new T());

    /// <summary>Adds a component that the caller has created, for example to set its properties first.</summary>
    public T Add<T>(T component)
        where T : Component
    {
        MainThread.VerifyAccess("SceneObject.Add");
        component.Attach(this);
        _components.Add(component);
        component.RefreshActive();
        return component;
    }

    /// <summary>Returns the first component of a type, or null.</summary>
    public T? Get<T>()
        where T : class
    {
        foreach (var component in _components)
        {
            if (component is T found && !component.IsRemoved)
            {
                return found;
            }
        }

        return null;
    }

    public bool TryGet<T>([NotNullWhen(true)] out T? component)
        where T : class
    {
        component = Get<T>();
        return component != null;
    }

    public T GetOrAdd<T>()
        where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>Returns the nearest component of a type on this object or its ancestors, or null.</summary>
    public T? GetInParents<T>()
        where T : class
    {
        for (var sceneObject = this; sceneObject != null; sceneObject = sceneObject.Parent)
        {
            var component = sceneObject.Get<T>();
            if (component != null)
            {
                return component;
            }
        }

        return null;
    }

    /// <summary>Returns the first component of a type on this object or its descendants, in hierarchy order, or null.</summary>
    public T? GetInChildren<T>(bool includeInactive = false)
        where T : class
    {
        if (!includeInactive && !ActiveInHierarchy)
        {
            return null;
        }

        var component = Get<T>();
        if (component != null)
        {
            return component;
        }

        foreach (var child in _children)
        {
            component = child.GetInChildren<T>(includeInactive);
            if (component != null)
            {
                return component;
            }
        }

        return null;
    }

    /// <summary>Returns all components of a type on this object and its descendants, in hierarchy order.</summary>
    public List<T> GetAllInChildren<T>(bool includeInactive = false)
        where T : class
    {
        var found = new List<T>();
        CollectComponents(found, includeInactive);
        return found;
    }

    /// <summary>Destroys the object and its children. They count as destroyed at once, but are removed at the end of the frame.</summary>
    public void Destroy()
    {
        if (IsAlive)
        {
            MainThread.VerifyAccess("SceneObject.Destroy");
            MarkDestroyed();
            Scene.DestroyAtEndOfFrame(this);
        }
    }

    /// <summary>Destroys the object and its children immediately.</summary>
    public void DestroyNow()
    {
        MainThread.VerifyAccess("SceneObject.DestroyNow");
        if (IsAlive)
        {
            MarkDestroyed();
            CompleteDestruction();
        }
    }

    internal void CompleteDestruction()
    {
        Detach();
        for (var i = _children.Count - 1; i >= 0; i--)
        {
            _children[i].CompleteDestruction();
        }

        foreach (var component in _components.ToArray())
        {
            component.CompleteDestruction();
        }
    }

    internal void RemoveComponent(Component component)
    {
        component.CompleteDestruction();
        _components.Remove(component);
    }

    private void MarkDestroyed()
    {
        // The whole tree is marked before the first callback, so that callbacks can neither move nor destroy any of these objects.
        MarkAsMissing();
        NotifyParentLayout();
        Scene.MarkChanged();
        DeactivateComponents();
    }

    private void MarkAsMissing()
    {
        IsAlive = false;
        foreach (var child in _children)
        {
            child.MarkAsMissing();
        }
    }

    private void DeactivateComponents()
    {
        for (var i = 0; i < _children.Count; i++)
        {
            _children[i].DeactivateComponents();
        }

        RefreshComponents();
    }

    private void RefreshActive()
    {
        var isActive = _activeSelf && !_isOutsideScene && (Parent == null || Parent.ActiveInHierarchy);
        if (isActive == ActiveInHierarchy)
        {
            return;
        }

        ActiveInHierarchy = isActive;
        Scene.MarkChanged();
        RefreshComponents();

        for (var i = 0; i < _children.Count; i++)
        {
            var child = _children[i];
            child.RefreshActive();

            // The callbacks may have moved children, so the loop starts again. Children that are up to date are skipped quickly.
            if (i >= _children.Count || _children[i] != child)
            {
                i = -1;
            }
        }
    }

    private void RefreshComponents()
    {
        for (var i = 0; i < _components.Count; i++)
        {
            _components[i].RefreshActive();
        }
    }

    private void CollectComponents<T>(List<T> found, bool includeInactive)
        where T : class
    {
        if (!includeInactive && !ActiveInHierarchy)
        {
            return;
        }

        foreach (var component in _components)
        {
            if (component is T match && !component.IsRemoved)
            {
                found.Add(match);
            }
        }

        foreach (var child in _children)
        {
            child.CollectComponents(found, includeInactive);
        }
    }
}

/// <summary>Checks whether a scene object or component is neither null nor destroyed.</summary>
public static class Existence
{
    public static bool Exists([NotNullWhen(true)] this SceneObject? sceneObject) => sceneObject is { IsAlive: true };

    public static bool Exists([NotNullWhen(true)] this Component? component) => component is { IsAlive: true };
}
