using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Base class of the components that display entities.</summary>
public class ViewController : Component, IViewController
{
    public virtual SceneObject sceneObject => Object;

    public virtual Vector3 position
    {
        get => Object.LocalPosition;
        set => Object.LocalPosition = value;
    }

    public virtual Vector3 scale
    {
        get => Object.LocalScale;
        set => Object.LocalScale = value;
    }

    public virtual Collider? collider => null;

    /// <summary>The entity that this view displays. Throws an exception if there is none.</summary>
    protected Entity entity =>
        Object.GetEntityLink()?.entity ?? throw new InvalidOperationException($"The view '{Object.Name}' is not linked to an entity.");

    public virtual void Link(Entity entity, Pool pool) => Object.Link(entity, pool);

    public virtual void Show(bool animated) => Object.SetActive(true);

    public virtual void Hide(bool animated) => Object.SetActive(false);

    /// <summary>
    /// Moves all sprites, particles and labels to a sorting layer. In a view without sprites, labels are on the default layer instead.
    /// </summary>
    public virtual void MoveToSortingLayer(string layerName)
    {
        var renderers = Object.GetAllInChildren<Renderer>(includeInactive: true);
        var hasSprites = renderers.Exists(static renderer => renderer is SpriteRenderer);
        var labelLayer = hasSprites ? layerName : SortingLayers.Default;
        foreach (var renderer in renderers)
        {
            renderer.SortingLayer = renderer is WorldLabel ? labelLayer : layerName;
        }
    }

    public virtual void Reset() => Object.Unlink();

    /// <summary>Shows the item in its normal colours, or dims it if the item that the player is dragging cannot merge with it.</summary>
    /// <param name="value">True for the normal colours, false to dim the item.</param>
    public virtual void SetActiveColor(bool value)
    {
    }

    /// <summary>
    /// Sets the sorting order, so that the view appears in front of the rows behind it. Does nothing by default, for views that lie flat on
    /// the ground.
    /// </summary>
    public virtual void SetSortingOrder()
    {
    }
}
