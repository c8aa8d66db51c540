using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Builds the items that take up one tile. The origin of their sprites is the point where they stand on the ground.</summary>
internal static class PlantTemplates
{
    /// <summary>The vertical offset from the centre of a tile to the point where its item stands, in world units.</summary>
    private const float GroundOffset = -0.5f;

    public static SceneObject BuildCrop()
    {
        var crop = new CropViewController();
        var sparkles = WorldObject.Particles("particles/twinkle", ConfigureSparkles).At(0, 0.6f).Hidden().StoreIn(out crop.readyParticle);
        return BuildItem("Crop", crop, sparkles);
    }

    public static SceneObject BuildUnidentifiedCrop() => BuildItem("UnidentifiedCrop", new UnidentifiedCropViewController());

    public static SceneObject BuildDecoration() => BuildItem("Decoration", new DecorationViewController());

    public static void ConfigureSparkles(ParticleSystem particles)
    {
        particles.EmissionArea = new(1.6f, 1.3f);
        particles.Speed = new(0.1f, 0.3f);
        particles.Lifetime = new(0.3f, 0.7f);
        particles.Size = new(1.2f, 2.2f);
        particles.RotationSpeed = new(-40, 40);
        particles.SizeOverLife = new Curve((0, 0.2f), (0.4f, 1), (1, 0.1f));
    }

    private static SceneObject BuildItem(string name, SpriteViewController view, params ReadOnlySpan<SceneObject?> parts) =>
        WorldObject.Empty(name).With(view).Children(
            WorldObject.Empty("body").At(0, GroundOffset).With<SquashAnimation>().StoreIn(out view.body).Children(
                WorldObject.Sprite("crops/tomato-1").Named("picture").StoreIn(out view.visual)).Children(parts));
}
