using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What floats over buildings and pens: products that are ready, and the time that something takes.</summary>
internal static class StatusParts
{
    /// <summary>A bubble with a product, its tip at the place of the part.</summary>
    public static WorldObjectBuilder Ready(out SpriteRenderer product, out ParticleSystem sparkles, int order) =>
        WorldObject.Sprite("world/ready").Named("ready").Order(order).Hidden().Children(
            WorldObject.Sprite("products/milk").Named("product").At(0, 0.74f).Scaled(0.62f).Order(order + 1).StoreIn(out product),
            WorldObject.Particles("particles/twinkle", PlantTemplates.Sparkle).At(0, 0.74f).Order(order + 1).StoreIn(out sparkles)).Layer(Screenshot.HiddenLayer);

    /// <summary>The time that a construction takes, and above it what will stand there.</summary>
    /// <param name="size">Of the picture of what will stand there.</param>
    /// <param name="height">Of that picture's origin in its bubble.</param>
    public static WorldObjectBuilder Construction(out WorldLabel time, out SpriteRenderer plan, float size, float height, int order) =>
        WorldObject.Empty("construction").Hidden().Children(
            WorldObject.Sprite("world/ready").At(0, 1.3f).Order(order).Children(
                WorldObject.Sprite("products/milk").Named("plan").At(0, height).Scaled(size).Order(order + 1).StoreIn(out plan)),
            WorldObject.Text("", FarmLooks.Timer).Order(order).StoreIn(out time)).Layer(Screenshot.HiddenLayer);
}
