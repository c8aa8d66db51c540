using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Builds the indicators above buildings and pens: finished products and the remaining construction time.</summary>
internal static class StatusIndicators
{
    /// <summary>Builds a speech bubble with a product. The origin is the tip of the bubble.</summary>
    public static WorldObjectBuilder BuildReadyProduct(out SpriteRenderer product, out ParticleSystem sparkles, int order) =>
        WorldObject.Sprite("world/ready").Named("ready").Order(order).Hidden().Children(
            WorldObject.Sprite("products/milk").Named("product").At(0, 0.74f).Scaled(0.62f).Order(order + 1).StoreIn(out product),
            WorldObject.Particles("particles/twinkle", PlantTemplates.ConfigureSparkles).At(0, 0.74f).Order(order + 1).StoreIn(out sparkles))
            .Layer(Screenshot.HiddenLayer);

    /// <summary>
    /// Builds the display of the remaining construction time, with a bubble above it that shows the finished building or pen.
    /// </summary>
    /// <param name="size">The scale of the building or pen in the bubble.</param>
    /// <param name="height">The vertical offset of the building or pen from the tip of the bubble, in world units.</param>
    public static WorldObjectBuilder BuildConstruction(
        out WorldLabel timeLabel, out SpriteRenderer preview, float size, float height, int order) =>
        WorldObject.Empty("construction").Hidden().Children(
            WorldObject.Sprite("world/ready").At(0, 1.3f).Order(order).Children(
                WorldObject.Sprite("products/milk").Named("plan").At(0, height).Scaled(size).Order(order + 1).StoreIn(out preview)),
            WorldObject.Text("", FarmTextStyles.Timer).Order(order).StoreIn(out timeLabel)).Layer(Screenshot.HiddenLayer);
}
