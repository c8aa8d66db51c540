using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Builds short effects for merges, harvests and rewards. The duration of an effect is that of the particle system in its root object.
/// </summary>
internal static class EffectTemplates
{
    private const int AboveAll = 1000;

    /// <summary>The sorting order of effects on the ground, above the tiles but below all items.</summary>
    private const int BehindPlants = 8;
    private static readonly Color Dust = Color.Parse("#f0d9b4");
    private static readonly Curve Shrinking = new((0, 0.4f), (0.2f, 1), (1, 0));

    /// <summary>Builds a flash and a ring behind a merged plant, with stars around it.</summary>
    public static SceneObject BuildMergeEffect() => BuildEffect(
        "MergeFX", "particles/star", duration: 0.9f, new ViewController(), static particles =>
    {
        particles.BurstCount = 7;
        particles.SpreadAngle = 360;
        particles.Speed = new(2.4f, 3.8f);
        particles.Gravity = 5;
        particles.Lifetime = new(0.45f, 0.7f);
        particles.RotationSpeed = new(-220, 220);
        particles.SizeOverLife = Shrinking;
    }).Children(
        BuildFlash("particles/burst", size: 1.5f, seconds: 0.35f, Color.Parse("#fff3a0")),
        BuildFlash("particles/ring", size: 1.9f, seconds: 0.4f, Color.White),
        BuildBurst("particles/sparkle", count: 12, speed: new(1.2f, 3), Color.Parse("#fff3a0")));

    /// <summary>Builds products that jump out of a harvested item, with leaves if the item is a plant.</summary>
    public static SceneObject BuildHarvestEffect()
    {
        var harvest = new HarvestViewController();
        return BuildEffect("HarvestFX", "particles/tomato", duration: 0.9f, harvest, particles =>
        {
            particles.BurstCount = 5;
            particles.SpreadAngle = 110;
            particles.Speed = new(2.6f, 4.2f);
            particles.Gravity = 11;
            particles.Lifetime = new(0.5f, 0.75f);
            particles.RotationSpeed = new(-260, 260);
        }).Children(BuildBurst("particles/leaf", count: 4, speed: new(1.6f, 3), Color.White).StoreIn(out harvest.leaves));
    }

    public static SceneObject BuildSmallArrivalEffect() => BuildArrivalEffect("ArrivalFX", itemWidth: 1);

    /// <summary>Builds the dust and stars that appear when an item that covers four tiles arrives on the board.</summary>
    public static SceneObject BuildBigArrivalEffect() => BuildArrivalEffect("BigArrivalFX", itemWidth: 2);

    public static SceneObject BuildCelebration() => BuildEffect(
        "CelebrationFX", "particles/star", duration: 3, new ViewController(), static particles =>
    {
        particles.BurstCount = 14;
        particles.EmissionArea = new(6, 1);
        particles.SpreadAngle = 90;
        particles.Speed = new(8, 15);
        particles.Gravity = 9;
        particles.Lifetime = new(2, 3);
        particles.Size = new(1, 1.7f);
        particles.RotationSpeed = new(-300, 300);
    }).Order(AboveAll, SortingLayers.Ui).Children(Confetti.Build(1));

    public static SceneObject BuildDoubleHarvestEffect() => BuildMultiplier("x2FX", "particles/x2", Color.Parse("#9fdb5c"));

    public static SceneObject BuildQuadrupleHarvestEffect() => BuildMultiplier("x4FX", "particles/x4", Color.Parse("#a894ff"));

    public static SceneObject BuildCoin() => BuildFlyingObject("Coin", "ui/coin", 0.5f);

    public static SceneObject BuildFruit() => BuildFlyingObject("Fruit", "fruits/tomato", 0.55f);

    public static SceneObject BuildHarvestIndicator() => BuildFlyingObject("HarvestIndicator", "ui/collectX1", 1.4f);

    /// <summary>Builds a seed in the sky. The sprite and its touch area are large, because the game scales flying seeds down.</summary>
    public static SceneObject BuildFlyingSeed() => WorldObject.Empty("FlyingSeed").Touchable(4.8f, 4.8f).With<ViewController>()
        .Children(WorldObject.Sprite("world/flying-seed").Scaled(1.5f).Order(AboveAll, SortingLayers.Foreground)).Layer(Screenshot.HiddenLayer);

    /// <summary>
    /// Builds the effect for an item that arrives on the board: dust that spreads from below the item, and stars that fly in all
    /// directions.
    /// </summary>
    /// <param name="itemWidth">The width of the item in tiles.</param>
    private static SceneObject BuildArrivalEffect(string name, int itemWidth)
    {
        return BuildEffect(name, "particles/puff", duration: 1, new ViewController(), Configure).Order(BehindPlants).Children(
            BuildFlash("particles/ring", size: 1.4f * itemWidth, seconds: 0.35f, Color.White),
            BuildBurst("particles/star", count: 5 * itemWidth, speed: new(2.2f * itemWidth, 4 * itemWidth), Color.White));

        void Configure(ParticleSystem particles)
        {
            particles.BurstCount = 9 * itemWidth;
            particles.EmissionArea = new(1.6f * itemWidth, 1.2f * itemWidth);
            particles.SpreadAngle = 360;
            particles.Speed = new(1.4f * itemWidth, 2.2f * itemWidth);
            particles.Lifetime = new(0.45f, 0.8f);
            particles.Size = new(0.5f + (0.4f * itemWidth), 0.8f + (0.5f * itemWidth));
            particles.RotationSpeed = new(-60, 60);
            particles.StartColor = Dust;
            particles.SizeOverLife = new Curve((0, 0.4f), (0.3f, 1), (1, 1.3f));
        }
    }

    /// <summary>Builds the image of a harvest multiplier, such as "x2", which rises and is surrounded by sparkles.</summary>
    private static SceneObject BuildMultiplier(string name, string sprite, Color color)
    {
        return BuildEffect(name, sprite, duration: 1.1f, new ViewController(), Configure).Children(
            BuildBurst("particles/sparkle", count: 8, speed: new(1, 2.4f), color));

        void Configure(ParticleSystem particles)
        {
            particles.BurstCount = 1;
            particles.SpreadAngle = 0;
            particles.Speed = 0.45f;
            particles.Lifetime = 1;
            particles.Size = 0.75f;
            particles.SizeOverLife = new Curve((0, 0.2f), (0.18f, 1.25f), (0.3f, 1), (1, 1));
        }
    }

    /// <summary>Builds a particle system that emits its particles once.</summary>
    private static WorldObjectBuilder BuildEffect(
        string name, string sprite, float duration, ViewController view, Action<ParticleSystem> configure)
    {
        return WorldObject.Particles(sprite, Configure).Named(name).Order(AboveAll).With(view);

        void Configure(ParticleSystem particles)
        {
            particles.EmissionRate = 0;
            particles.Loops = false;
            particles.Duration = duration;
            configure(particles);
        }
    }

    /// <summary>Builds a single sprite that grows and fades.</summary>
    private static WorldObjectBuilder BuildFlash(string sprite, float size, float seconds, Color color)
    {
        return WorldObject.Particles(sprite, Configure).Order(BehindPlants);

        void Configure(ParticleSystem particles)
        {
            particles.EmissionRate = 0;
            particles.Loops = false;
            particles.BurstCount = 1;
            particles.Speed = 0;
            particles.Lifetime = seconds;
            particles.Size = size;
            particles.StartColor = color;
            particles.SizeOverLife = new Curve((0, 0.3f), (0.6f, 1), (1, 1.1f));
            particles.AlphaOverLife = new Curve((0, 1), (0.4f, 0.8f), (1, 0));
        }
    }

    /// <summary>Builds particles that fly in all directions and shrink.</summary>
    private static WorldObjectBuilder BuildBurst(string sprite, int count, FloatRange speed, Color color)
    {
        return WorldObject.Particles(sprite, Configure).Order(AboveAll);

        void Configure(ParticleSystem particles)
        {
            particles.EmissionRate = 0;
            particles.Loops = false;
            particles.BurstCount = count;
            particles.SpreadAngle = 360;
            particles.Speed = speed;
            particles.Gravity = 3;
            particles.Lifetime = new(0.4f, 0.8f);
            particles.RotationSpeed = new(-180, 180);
            particles.StartColor = color;
            particles.SizeOverLife = Shrinking;
        }
    }

    /// <summary>Builds an object that flies in front of the menus.</summary>
    private static SceneObject BuildFlyingObject(string name, string sprite, float size) =>
        WorldObject.Empty(name).Children(WorldObject.Sprite(sprite).Scaled(size).Order(AboveAll, SortingLayers.Ui));
}
