/*
 * Assembles the scene objects of buildings: a shared frame with construction site, progress bar
 * and finished product, and a bakery and a juicery with moving parts. Each public method creates a
 * controller first, then builds the object tree while StoreIn writes references to the parts into
 * that controller's fields. The animations find their parts by name instead, so a name given to a
 * part must equal the one in the tracks of AddBakeryAnimations or AddJuiceryAnimations. Positions
 * are relative to the parent, and FootOffset converts between the centre of the tiles and the base
 * of the sprite.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Builds the parts that all buildings have in common, and the animated bakery and juicery.</summary>
internal static class BuildingTemplates
{
    /// <summary>The distance from the centre of a building's four tiles down to the base of its sprite, in world units.</summary>
    private const float FootOffset = 1.55f;

    /// <summary>
    /// The sorting order of the indicators for finished products and remaining time, which are drawn in front of the building.
    /// </summary>
    private const int IndicatorOrder = 8;

    /// <summary>
    /// Builds what all buildings have in common: the construction site, and the finished products and the remaining time above the
    /// building.
    /// </summary>
    public static SceneObject BuildSharedView()
    {
        // The instance exists before the chain because the StoreIn calls below, and those in
        // BuildProgressBar, write into its fields. With must attach this same instance, or the
        // references would end up in a controller that the scene does not use.
        var building = new BuildingViewController();
        // The origin of "body" is FootOffset below the root, so the heights of its children count
        // from the base of the sprite. The finished product at 2.2 is therefore 2.2 - 1.55 = 0.65
        // above the centre of the tiles, and the progress bar at -0.1 is 1.65 below it.
        return WorldObject.Empty("Building").With(building).Children(
            WorldObject.Empty("body").At(0, -FootOffset).With<SquashAnimation>().StoreIn(out building.body).Children(
                WorldObject.Sprite("buildings/underconstruction").StoreIn(out building.visual),
                StatusIndicators.BuildConstruction(
                        out building.constructionProgressText, out building.preview, size: 0.27f, height: 0.36f, order: IndicatorOrder)
                    .At(0, 0.3f)
                    .StoreIn(out building.constructionProgressContainer),
                BuildProgressBar(building),
                StatusIndicators.BuildReadyProduct(out building.readyProduct, out building.readyParticle, IndicatorOrder)
                    .At(-1.15f, 2.2f)
                    .StoreIn(out building.readyContainer)));
    }

    /// <summary>Builds the progress bar of a recipe, with the remaining time above it.</summary>
    private static WorldObjectBuilder BuildProgressBar(BuildingViewController building) =>
        WorldObject.Empty("progress").Hidden().At(0, -0.1f).StoreIn(out building.progressContainer).Children(
            WorldObject.Sprite("world/progress").Order(IndicatorOrder),
            WorldObject.Sprite("world/progress-fill")
                .At(-0.8f, 0)
                .With<SpriteRenderer>(static fill => fill.IsProgressBar = true)
                .With<SpriteProgress>()
                .Order(IndicatorOrder)
                .StoreIn(out building.progress),
            WorldObject.Text("", FarmTextStyles.Timer).Order(IndicatorOrder).At(0, 0.34f).StoreIn(out building.progressText))
            .Layer(Screenshot.HiddenLayer);

    /// <summary>
    /// The origin of the bakery is the base of the house, so the ground is raised by FootOffset to
    /// lie at the centre of the tiles. The glow and both roofs share the height 1.96, and Move
    /// tracks add to it: in "working", the upper roof is at 1.96 + 0.2 = 2.16 after 0.28 seconds.
    /// </summary>
    public static SceneObject BuildBakery()
    {
        var bakery = new BakeryAnimationController();
        // The animator has to be added before the StoreIn that fetches it, because an out argument
        // is filled during the call.
        return WorldObject.Empty("Bakery").With(bakery).With<Animator>(AddBakeryAnimations).StoreIn(out bakery.animator).Children(
            WorldObject.Sprite("buildings/ground").At(0, FootOffset).StoreIn(out bakery.ground),
            WorldObject.Sprite("buildings/bakery-1-body").Named("house").StoreIn(out bakery.baseImage),
            WorldObject.Sprite("buildings/bakery-fire").Named("fire").At(0, -0.04f).StoreIn(out bakery.body),
            WorldObject.Sprite("buildings/bakery-glow").Named("glow").At(0, 1.96f).StoreIn(out bakery.headshadow),
            WorldObject.Sprite("buildings/bakery-1-head-bottom").Named("lower roof").At(0, 1.96f).StoreIn(out bakery.headb),
            WorldObject.Sprite("buildings/bakery-1-head-top").Named("upper roof").At(0, 1.96f).StoreIn(out bakery.heada),
            WorldObject.Empty("smoke").At(0.89f, 3.5f).Children(WorldObject.Particles("particles/puff", ConfigureSmoke).StoreIn(out bakery.smoke)));
    }

    /// <summary>
    /// Arguments are evaluated from left to right, so the order of the BuildFruit and BuildBubble
    /// calls sets the order in the controller's lists: "bubble 1" becomes the first entry of
    /// bubbles, "bubble 3" the third.
    /// </summary>
    public static SceneObject BuildJuicery()
    {
        // The controller must bring its own shadows, fruits, bubbles and waves lists, since
        // AddPart adds to them but does not create them.
        var juicery = new JuiceryAnimationController();
        return WorldObject.Empty("Juicery").With(juicery).With<Animator>(AddJuiceryAnimations).StoreIn(out juicery.animator).Children(
            WorldObject.Sprite("buildings/ground").At(0, FootOffset).StoreIn(out juicery.ground),
            WorldObject.Sprite("buildings/juicery-1-body").Named("house").StoreIn(out juicery.baseImage),
            WorldObject.Sprite("buildings/juicery-tank-tomato").Named("tank").At(0, 1.7f).StoreIn(out juicery.tank),
            BuildFruit(juicery, number: 1, x: -0.5f, y: 2.22f),
            BuildFruit(juicery, number: 2, x: 0.1f, y: 2.05f),
            BuildFruit(juicery, number: 3, x: 0.62f, y: 2.32f),
            BuildBubble(juicery, number: 1, x: -0.6f),
            BuildBubble(juicery, number: 2, x: 0.05f),
            BuildBubble(juicery, number: 3, x: 0.55f),
            AddPart(juicery.waves, WorldObject.Sprite("buildings/juicery-wave").Named("wave").At(0, 2.68f)),
            WorldObject.Sprite("buildings/juicery-pipe").Named("pipe").StoreIn(out juicery.pipe),
            WorldObject.Sprite("buildings/juicery-1-glass").Named("glass").StoreIn(out juicery.glass));
    }

    /// <summary>Adds the animations of the bakery.</summary>
    /// <remarks>Each tuple is a keyframe: the time in seconds, followed by the value.</remarks>
    private static void AddBakeryAnimations(Animator animator) => animator
        .Add("idle", new Animation(seconds: 1, loops: false).Fade("fire", (0, 0)).Fade("glow", (0, 0)))
        .Add("working", new Animation(seconds: 1.6f)
            .Scale("fire", (0, 1, 1), (0.2f, 1, 1.16f), (0.5f, 1.05f, 0.9f), (0.8f, 1, 1.1f), (1.1f, 1.04f, 0.94f), (1.35f, 1, 1.14f), (1.6f, 1, 1))
            .Fade("glow", (0, 0), (0.25f, 1), (0.5f, 0), (0.8f, 0), (1.05f, 1), (1.3f, 0), (1.6f, 0))
            .Scale(
                "lower roof",
                (0, 1, 1), (0.12f, 1.03f, 0.94f), (0.28f, 0.99f, 1.03f), (0.5f, 1, 1),
                (0.8f, 1, 1), (0.92f, 1.03f, 0.94f), (1.08f, 0.99f, 1.03f), (1.3f, 1, 1), (1.6f, 1, 1))
            .Move(
                "upper roof",
                (0, 0, 0), (0.12f, 0, -0.04f), (0.28f, 0, 0.2f), (0.5f, 0, 0),
                (0.8f, 0, 0), (0.92f, 0, -0.04f), (1.08f, 0, 0.2f), (1.3f, 0, 0), (1.6f, 0, 0))
            .Rotate("upper roof", (0, 0), (0.28f, 4), (0.5f, 0), (0.8f, 0), (1.08f, -4), (1.3f, 0), (1.6f, 0)))
        .Add("ready", new Animation(seconds: 1.2f)
            .Fade("fire", (0, 0))
            .Fade("glow", (0, 0))
            .Scale("lower roof", (0, 1, 1), (0.6f, 1.015f, 0.985f), (1.2f, 1, 1))
            .Scale("upper roof", (0, 1, 1), (0.6f, 1.015f, 0.985f), (1.2f, 1, 1)));

    /// <summary>Adds the animations of the juicery.</summary>
    /// <remarks>Each tuple is a keyframe: the time in seconds, followed by the value.</remarks>
    private static void AddJuiceryAnimations(Animator animator) => animator
        .Add("idle", new Animation(seconds: 1, loops: false))
        .Add("working", new Animation(seconds: 2.4f)
            .Move("fruit 1", (0, 0, 0), (0.6f, 0, 0.1f), (1.2f, 0, 0), (1.8f, 0, 0.08f), (2.4f, 0, 0))
            .Rotate("fruit 1", (0, -10), (1.2f, 12), (2.4f, -10))
            .Move("fruit 2", (0, 0, 0.06f), (0.6f, 0, 0), (1.2f, 0, 0.1f), (1.8f, 0, 0), (2.4f, 0, 0.06f))
            .Rotate("fruit 2", (0, 8), (1.2f, -14), (2.4f, 8))
            .Move("fruit 3", (0, 0, 0.08f), (0.8f, 0, 0), (1.6f, 0, 0.1f), (2.4f, 0, 0.08f))
            .Rotate("fruit 3", (0, 0), (0.9f, 15), (1.8f, -8), (2.4f, 0))
            .Move("bubble 1", (0, 0, 0), (1.4f, 0.05f, 0.9f), (2.4f, 0, 0.9f))
            .Fade("bubble 1", (0, 0), (0.2f, 1), (1.2f, 1), (1.4f, 0), (2.4f, 0))
            .Move("bubble 2", (0, 0, 0), (0.8f, 0, 0), (2.2f, -0.05f, 0.9f), (2.4f, 0, 0.9f))
            .Fade("bubble 2", (0, 0), (0.8f, 0), (1, 1), (2, 1), (2.2f, 0), (2.4f, 0))
            .Move("bubble 3", (0, 0, 0), (0.4f, 0, 0), (1.7f, 0.04f, 0.9f), (2.4f, 0, 0.9f))
            .Fade("bubble 3", (0, 0), (0.4f, 0), (0.6f, 1), (1.5f, 1), (1.7f, 0), (2.4f, 0))
            .Move("wave", (0, -0.06f, 0), (1.2f, 0.06f, 0), (2.4f, -0.06f, 0)));

    private static void ConfigureSmoke(ParticleSystem particles)
    {
        // No smoke appears when the bakery is enabled; the system has to be started through the
        // reference in bakery.smoke.
        particles.PlaysWhenEnabled = false;
        // With lifetimes of 1 to 1.5 seconds, this rate keeps about two or three puffs in the air.
        particles.EmissionRate = 2.2f;
        particles.Speed = new(0.5f, 0.8f);
        particles.SpreadAngle = 30;
        particles.Lifetime = new(1, 1.5f);
        particles.Size = new(0.7f, 1);
        // The curve runs over the fraction of a puff's life and multiplies its size, so a puff of
        // size 0.7 grows from 0.35 to 1.05.
        particles.SizeOverLife = new Curve((0, 0.5f), (1, 1.5f));
        particles.AlphaOverLife = new Curve((0, 0), (0.2f, 0.8f), (1, 0));
    }

    /// <summary>
    /// The name belongs to the empty parent, so the tracks move and rotate the shadow and the fruit
    /// together. Both lists grow by one in each call, which keeps a shadow at the same index as its
    /// fruit.
    /// </summary>
    private static WorldObjectBuilder BuildFruit(JuiceryAnimationController juicery, int number, float x, float y) =>
        WorldObject.Empty($"fruit {number}").At(x, y).Children(
            AddPart(juicery.shadows, WorldObject.Sprite("buildings/juicery-fruit-shadow")),
            AddPart(juicery.fruits, WorldObject.Sprite("fruits/tomato").Scaled(0.5f)));

    /// <summary>
    /// The "working" tracks lift a bubble by 0.9, from 1.75 to 2.65, just below the wave at 2.68.
    /// Each bubble has faded out before the loop ends, which hides its jump back to the start:
    /// "bubble 1" is invisible from 1.4 to 2.4 seconds.
    /// </summary>
    private static WorldObjectBuilder BuildBubble(JuiceryAnimationController juicery, int number, float x) =>
        AddPart(juicery.bubbles, WorldObject.Sprite("buildings/juicery-bubble-tomato").Named($"bubble {number}").At(x, 1.75f));

    /// <summary>Adds the renderer of a part to a list, and returns the part.</summary>
    private static WorldObjectBuilder AddPart(List<SpriteRenderer> parts, WorldObjectBuilder part)
    {
        // The declared type makes StoreIn fetch the sprite renderer, so the part must have one; an
        // empty object would not do.
        part.StoreIn(out SpriteRenderer renderer);
        parts.Add(renderer);
        return part;
    }
}
