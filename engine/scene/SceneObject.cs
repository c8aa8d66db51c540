using System.Diagnostics.CodeAnalysis;

namespace Nexo;

/// <summary>
/// A named thing in the scene: a place in the tree, a position, and the components that make it something.
/// Inactive objects get no frames, run no routines, are not drawn and are not hit by point queries.
/// </summary>
public sealed partial class SceneObject
{
    private readonly List<Component> _components = [];
    private bool _activeSelf = true;
    private string _layer = "Default";
    private bool _isAsleep;

    private SceneObject(string name) => Name = name;

    public string Name { get; set; }

    /// <summary>Cameras leave out layers by name; the interface lives on "UI".</summary>
    public string Layer
    {
        get => _layer;
        set
        {
            _layer = value;
            Scene.Changed();
        }
    }

    /// <summary>False from the moment of <see cref="Destroy"/> on, also through a held reference.</summary>
    public bool IsAlive { get; private set; } = true;

    /// <summary>The object's own switch; see <see cref="ActiveInHierarchy"/> for the effect of its parents.</summary>
    public bool ActiveSelf => _activeSelf;

    public bool ActiveInHierarchy { get; private set; } = true;

    /// <summary>A kept object survives <see cref="Scene.Load"/>.</summary>
    public bool IsKept { get; private set; }

    public IReadOnlyList<Component> Components => _components;

    /// <summary>Creates an active object at the root, or under a parent with local position, rotation and scale at rest.</summary>
    public static SceneObject Create(string name, SceneObject? parent = null)
    {
        MainThread.VerifyAccess("SceneObject.Create");
        var created = new SceneObject(name);
        Scene.Add(created);
        if (parent != null)
        {
            created.SetParent(parent);
        }

        return created;
    }

    /// <summary>
    /// Creates an object outside the scene, for building a whole tree before any of it wakes: it and what hangs under it become
    /// active when it gets a parent in the scene, or by <see cref="Wake"/>.
    /// </summary>
    public static SceneObject CreateAsleep(string name)
    {
        MainThread.VerifyAccess("SceneObject.CreateAsleep");
        return new SceneObject(name) { _isAsleep = true, ActiveInHierarchy = false };
    }

    /// <summary>Brings an object that was created asleep into the scene, without a parent.</summary>
    public void Wake()
    {
        if (_isAsleep)
        {
            _isAsleep = false;
            Scene.Add(this);
            RefreshActive();
        }
    }

    /// <summary>The first object of that name that is active in the hierarchy, anywhere in the scene.</summary>
    public static SceneObject? Find(string name) => Scene.Find(name);

    public void SetActive(bool active)
    {
        if (_activeSelf != active)
        {
            _activeSelf = active;
            RefreshLayoutAbove();
            RefreshActive();
        }
    }

    public void KeepAcrossScenes() => IsKept = true;

    /// <summary>Adds a component; it is created inside this call when the object is active.</summary>
    public T Add<T>()
        where T : Component, new() => Add(new T());

    /// <summary>Adds a component that was built by the caller, for instance with preset fields.</summary>
    public T Add<T>(T component)
        where T : Component
    {
        MainThread.VerifyAccess("SceneObject.Add");
        component.Attach(this);
        _components.Add(component);
        component.RefreshActive();
        return component;
    }

    /// <summary>The first component of a kind, or none.</summary>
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

    /// <summary>The nearest component of a kind on this object or above it.</summary>
    public T? GetInParents<T>()
        where T : class
    {
        for (var o = this; o != null; o = o.Parent)
        {
            if (o.Get<T>() is { } found)
            {
                return found;
            }
        }

        return null;
    }

    /// <summary>The first component of a kind on this object or below it, in hierarchy order.</summary>
    public T? GetInChildren<T>(bool includeInactive = false)
        where T : class
    {
        if (!includeInactive && !ActiveInHierarchy)
        {
            return null;
        }

        if (Get<T>() is { } own)
        {
            return own;
        }

        foreach (var child in _children)
        {
            if (child.GetInChildren<T>(includeInactive) is { } found)
            {
                return found;
            }
        }

        return null;
    }

    /// <summary>All components of a kind on this object and below it, in hierarchy order.</summary>
    public List<T> GetAllInChildren<T>(bool includeInactive = false)
        where T : class
    {
        var found = new List<T>();
        Collect(found, includeInactive);
        return found;
    }

    /// <summary>Ends the object and all below it: they read as missing at once and are gone at the end of the frame.</summary>
    public void Destroy()
    {
        if (IsAlive)
        {
            MainThread.VerifyAccess("SceneObject.Destroy");
            MarkDestroyed();
            Scene.Discard(this);
        }
    }

    /// <summary>Ends the object inside this call.</summary>
    public void DestroyNow()
    {
        MainThread.VerifyAccess("SceneObject.DestroyNow");
        if (IsAlive)
        {
            MarkDestroyed();
            RunDestroyed();
        }
    }

    internal void RunDestroyed()
    {
        Detach();
        for (var i = _children.Count - 1; i >= 0; i--)
        {
            _children[i].RunDestroyed();
        }

        foreach (var component in _components.ToArray())
        {
            component.RunDestroyed();
        }
    }

    internal void Forget(Component component)
    {
        component.RunDestroyed();
        _components.Remove(component);
    }

    private void MarkDestroyed()
    {
        // All read as missing before the first callback, which then can neither move nor destroy any of them.
        MarkMissing();
        RefreshLayoutAbove();
        Scene.Changed();
        SwitchOff();
    }

    private void MarkMissing()
    {
        IsAlive = false;
        foreach (var child in _children)
        {
            child.MarkMissing();
        }
    }

    private void SwitchOff()
    {
        for (var i = 0; i < _children.Count; i++)
        {
            _children[i].SwitchOff();
        }

        RefreshComponents();
    }

    private void RefreshActive()
    {
        var active = _activeSelf && !_isAsleep && (Parent == null || Parent.ActiveInHierarchy);
        if (active == ActiveInHierarchy)
        {
            return;
        }

        ActiveInHierarchy = active;
        Scene.Changed();
        RefreshComponents();

        for (var i = 0; i < _children.Count; i++)
        {
            var child = _children[i];
            child.RefreshActive();

            // A callback may have moved children. Those that are in line already cost nothing the second time.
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

    private void Collect<T>(List<T> found, bool includeInactive)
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
            child.Collect(found, includeInactive);
        }
    }
}

/// <summary>Reads "missing" the same way for an absent and for a destroyed object or component.</summary>
public static class Existence
{
    public static bool Exists([NotNullWhen(true)] this SceneObject? sceneObject) => sceneObject is { IsAlive: true };

    public static bool Exists([NotNullWhen(true)] this Component? component) => component is { IsAlive: true };
}
