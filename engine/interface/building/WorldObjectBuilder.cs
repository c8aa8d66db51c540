using System.Numerics;

namespace Nexo;

/// <summary>Builds an object in the world. Positions and sizes are in world units.</summary>
public sealed class WorldObjectBuilder : SceneObjectBuilder<WorldObjectBuilder>
{
    internal WorldObjectBuilder(string name)
        : base(name)
    {
    }

    public WorldObjectBuilder At(float x, float y)
    {
        Object.LocalPosition = new Vector3(x, y, 0);
        return this;
    }

    /// <summary>
    /// Sets the drawing order of the object. Renderers with a higher order are drawn above others on the same sorting layer.
    /// </summary>
    public WorldObjectBuilder Order(int sortingOrder, string sortingLayer = SortingLayers.Default)
    {
        foreach (var component in Object.Components)
        {
            if (component is Renderer renderer)
            {
                renderer.SortingOrder = sortingOrder;
                renderer.SortingLayer = sortingLayer;
            }
        }

        return this;
    }

    /// <summary>Sets the layer of the object and its children. Cameras can hide layers.</summary>
    public WorldObjectBuilder Layer(string layer)
    {
        foreach (var renderer in Object.GetAllInChildren<Renderer>(includeInactive: true))
        {
            renderer.Object.Layer = layer;
        }

        return this;
    }

    /// <summary>Adds a touch area of the given size around the centre of the object.</summary>
    public WorldObjectBuilder Touchable(float width, float height) =>
        With<Collider>(collider => collider.Area = new Rect(-width / 2, -height / 2, width, height));
}
