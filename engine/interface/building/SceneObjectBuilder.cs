using System.Diagnostics.CodeAnalysis;
using System.Numerics;

namespace Nexo;

/// <summary>Builds a scene object with its components and children.</summary>
/// <remarks>No component starts until the whole tree is complete and has been added to the scene.</remarks>
/// <typeparam name="TSelf">The type of the builder itself, which allows calls to be chained.</typeparam>
public abstract class SceneObjectBuilder<TSelf>(string name)
    where TSelf : SceneObjectBuilder<TSelf>
{
    public SceneObject Object { get; } = SceneObject.CreateOutsideScene(name);

    /// <summary>The object that children are added to. Scroll views have a separate object for their content.</summary>
    protected virtual SceneObject ContentObject => Object;

    private TSelf Self => (TSelf)this;

    [return: NotNullIfNotNull(nameof(part))]
    public static implicit operator SceneObject?(SceneObjectBuilder<TSelf>? part) => part?.Object;

    /// <summary>Adds children in drawing order. Null values are ignored, so that conditions can be written inline.</summary>
    public TSelf Children(params ReadOnlySpan<SceneObject?> children)
    {
        foreach (var child in children)
        {
            child?.SetParent(ContentObject);
        }

        return Self;
    }

    /// <summary>Configures a component, which is added if the object does not have one of this type.</summary>
    public TSelf With<T>(Action<T>? configure = null)
        where T : Component, new()
    {
        var existing = Object.Get<T>();
        var component = existing ?? new T();
        configure?.Invoke(component);
        return existing == null ? With(component) : Self;
    }

    /// <summary>Adds an existing component, such as a menu whose fields are set by the builders of its children.</summary>
    public TSelf With(Component component)
    {
        Object.Add(component);
        return Self;
    }

    /// <summary>Calls an action now and whenever the shape of the window changes; see <see cref="Layout.IsWide"/>.</summary>
    /// <param name="configure">Sets everything that depends on the window, for wide and for other windows.</param>
    public TSelf AdaptToWindow(Action<TSelf> configure) => With(new WindowSizeHandler(() => configure(Self)));

    /// <inheritdoc cref="AdaptToWindow(Action{TSelf})"/>
    /// <param name="configureWide">Called for wide windows.</param>
    /// <param name="configureOthers">Called for all other windows. Must set the same properties.</param>
    public TSelf AdaptToWindow(Action<TSelf> configureWide, Action<TSelf> configureOthers) => AdaptToWindow(builder =>
    {
        var configure = Layout.IsWide ? configureWide : configureOthers;
        configure(builder);
    });

    /// <summary>Stores the scene object in a field or variable.</summary>
    public TSelf StoreIn(out SceneObject reference)
    {
        reference = Object;
        return Self;
    }

    /// <summary>Stores the first component of a type on this object or its descendants in a field or variable.</summary>
    public TSelf StoreIn<T>(out T component)
        where T : Component
    {
        component = Object.GetInChildren<T>(includeInactive: true)
            ?? throw new InvalidOperationException($"'{Object.Name}' and its children have no component of the type {typeof(T).Name}.");
        return Self;
    }

    /// <summary>Sets the name by which other code can find the object.</summary>
    public TSelf Named(string name)
    {
        Object.Name = name;
        return Self;
    }

    /// <summary>Makes the object inactive, so that it stays hidden until it is activated.</summary>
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

    /// <summary>Rotates the object counterclockwise by an angle in degrees.</summary>
    public TSelf Rotated(float degrees)
    {
        Object.LocalAngles = new Vector3(0, 0, degrees);
        return Self;
    }

    /// <summary>Adds the complete object to the scene or to a parent, and starts its components.</summary>
    public SceneObject AddToScene(SceneObject? parent = null)
    {
        if (parent != null)
        {
            Object.SetParent(parent);
        }

        Object.AddToScene();
        return Object;
    }
}
