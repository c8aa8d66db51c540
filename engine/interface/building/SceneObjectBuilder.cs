using System.Diagnostics.CodeAnalysis;
using System.Numerics;

namespace Nexo;

/// <summary>
/// A scene object while it is being written down: what it is, what is in it, and which of its components others need. Nothing
/// wakes before the whole tree stands and hangs in the scene.
/// </summary>
/// <typeparam name="TSelf">The kind of part itself, so that each call can be followed by the next one.</typeparam>
public abstract class SceneObjectBuilder<TSelf>(string name)
    where TSelf : SceneObjectBuilder<TSelf>
{
    public SceneObject Object { get; } = SceneObject.CreateAsleep(name);

    /// <summary>Where children go; a scrolling part has a content of its own.</summary>
    protected virtual SceneObject Inside => Object;

    private TSelf Self => (TSelf)this;

    [return: NotNullIfNotNull(nameof(part))]
    public static implicit operator SceneObject?(SceneObjectBuilder<TSelf>? part) => part?.Object;

    /// <summary>Puts parts into this one, in drawing order. Absent ones are left out, so that a condition can stand among them.</summary>
    public TSelf Children(params ReadOnlySpan<SceneObject?> children)
    {
        foreach (var child in children)
        {
            child?.SetParent(Inside);
        }

        return Self;
    }

    /// <summary>Sets up a component, which is added when the part has none of its kind.</summary>
    public TSelf With<T>(Action<T>? set = null)
        where T : Component, new()
    {
        var present = Object.Get<T>();
        var component = present ?? new T();
        set?.Invoke(component);
        return present == null ? With(component) : Self;
    }

    /// <summary>Adds a component that exists already, such as a menu whose fields the parts below have filled.</summary>
    public TSelf With(Component component)
    {
        Object.Add(component);
        return Self;
    }

    /// <summary>Places the part anew whenever the window gets another shape; see <see cref="Layout.IsWide"/>.</summary>
    /// <param name="place">Sets what depends on the window, in both directions.</param>
    public TSelf ByWindow(Action<TSelf> place) => With(new WindowFit(() => place(Self)));

    /// <inheritdoc cref="ByWindow(Action{TSelf})"/>
    /// <param name="inWide">Sets it for a wide window.</param>
    /// <param name="inOthers">Sets the same for all others.</param>
    public TSelf ByWindow(Action<TSelf> inWide, Action<TSelf> inOthers) => ByWindow(part => (Layout.IsWide ? inWide : inOthers)(part));

    /// <summary>Hands out the object, for a field or a variable.</summary>
    public TSelf Out(out SceneObject reference)
    {
        reference = Object;
        return Self;
    }

    /// <summary>Hands out a component of this part or, when it has none of that kind, the first one below it.</summary>
    public TSelf Out<T>(out T component)
        where T : Component
    {
        component = Object.GetInChildren<T>(true) ?? throw new InvalidOperationException($"'{Object.Name}' has no {typeof(T).Name}.");
        return Self;
    }

    /// <summary>Names the object, for those who look for it.</summary>
    public TSelf Named(string name)
    {
        Object.Name = name;
        return Self;
    }

    /// <summary>Begins switched off.</summary>
    public TSelf Hidden()
    {
        Object.SetActive(false);
        return Self;
    }

    public TSelf Scaled(float factor)
    {
        Object.LocalScale = new Vector3(factor, factor, 1);
        return Self;
    }

    /// <summary>Turns by degrees against the clock.</summary>
    public TSelf Turned(float degrees)
    {
        Object.LocalAngles = new Vector3(0, 0, degrees);
        return Self;
    }

    /// <summary>Brings the finished tree to life, at the root of the scene or under another object.</summary>
    public SceneObject Wake(SceneObject? parent = null)
    {
        if (parent != null)
        {
            Object.SetParent(parent);
        }

        Object.Wake();
        return Object;
    }
}
