using System.Numerics;

namespace Nexo;

/// <summary>A part of something in the world while it is being written down. Places and sizes are world units.</summary>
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

    /// <summary>Draws what this part shows above others of a lower order on the same layer.</summary>
    public WorldObjectBuilder Order(int order, string layer = SortingLayers.Default)
    {
        foreach (var component in Object.Components)
        {
            if (component is Renderer renderer)
            {
                (renderer.SortingOrder, renderer.SortingLayer) = (order, layer);
            }
        }

        return this;
    }

    /// <summary>Puts all that is in this part on a layer, which a camera may leave out.</summary>
    public WorldObjectBuilder Layer(string layer)
    {
        foreach (var renderer in Object.GetAllInChildren<Renderer>(true))
        {
            renderer.Object.Layer = layer;
        }

        return this;
    }

    /// <summary>Can be touched within a rectangle about the middle.</summary>
    public WorldObjectBuilder Touchable(float width, float height) => With<Collider>(c => c.Area = new Rect(-width / 2, -height / 2, width, height));
}
