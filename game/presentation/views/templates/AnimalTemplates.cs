using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Builds the cows and chickens of each level from animated parts.</summary>
internal static class AnimalTemplates
{
    private const float FirstLevelSize = 0.8f;

    public static SceneObject BuildCow(int level)
    {
        var path = $"animals/cow-{level}";
        var shadow = BuildShadow(x: 0.2f, y: -0.06f, size: 1.12f);
        var sleepMarker = BuildSleepMarker("cow", x: 0.1f, y: 1.1f);
        return BuildAnimal($"Cow{level}", level, shadow, sleepMarker, CreateCowIdleAnimation(), CreateCowSleepAnimation(),
        [
            WorldObject.Sprite($"{path}-tail").Named("tail").At(0.78f, 0.72f),
            WorldObject.Sprite($"{path}-legs").Named("legs").At(0.16f, 0),
            WorldObject.Sprite($"{path}-body").Named("body").At(0.16f, 0),
            WorldObject.Sprite($"{path}-legs-folded").Named("legs-folded").At(0.16f, 0),
            BuildHead(path, x: -0.2f, y: 0.68f, "animals/cow-eyes"),
        ]);
    }

    public static SceneObject BuildChicken(int level)
    {
        var path = $"animals/chicken-{level}";
        var shadow = BuildShadow(x: 0.05f, y: -0.03f, size: 0.86f);
        var sleepMarker = BuildSleepMarker("chicken", x: 0, y: 0.95f);
        return BuildAnimal($"Chicken{level}", level, shadow, sleepMarker, CreateChickenIdleAnimation(), CreateChickenSleepAnimation(),
        [
            WorldObject.Sprite($"{path}-legs").Named("legs"),
            WorldObject.Sprite($"{path}-body").Named("body"),
            WorldObject.Sprite($"{path}-wing").Named("wing").At(0.06f, 0.46f),
            BuildHead(path, x: -0.2f, y: 0.62f, "animals/chicken-eyes"),
        ]);
    }

    /// <summary>Builds an animal that can stand and sleep.</summary>
    /// <param name="parts">The parts of the animal from back to front.</param>
    private static SceneObject BuildAnimal(
        string name,
        int level,
        WorldObjectBuilder shadow,
        WorldObjectBuilder sleepMarker,
        Animation idle,
        Animation asleep,
        ReadOnlySpan<SceneObject?> parts)
    {
        var animal = WorldObject.Empty("animal").Children(parts).Scaled(level == 1 ? FirstLevelSize : 1);
        var layers = new AnimalLayerController
        {
            zeroLayer = shadow.Object.GetAllInChildren<SpriteRenderer>(includeInactive: true),
            firstLayer = animal.Object.GetAllInChildren<SpriteRenderer>(includeInactive: true),
            fourthlayer = sleepMarker.Object.GetAllInChildren<SpriteRenderer>(includeInactive: true),
        };
        return WorldObject.Empty(name)
            .With(layers)
            .With<Animator>(animator => animator.Add("idle", idle).Add("sleep", asleep))
            .Children(shadow, animal, sleepMarker);
    }

    private static WorldObjectBuilder BuildShadow(float x, float y, float size) =>
        WorldObject.Sprite("world/shadow").Named("shadow").At(x, y).Scaled(size);

    /// <summary>
    /// Builds the marker above a sleeping animal, which shows the feed that the animal needs. Animals sleep until they are fed.
    /// </summary>
    private static WorldObjectBuilder BuildSleepMarker(string kind, float x, float y) =>
        WorldObject.Empty("marker").At(x, y).Children(WorldObject.Sprite($"animals/asleep-{kind}").Named("asleep").Hidden());

    private static WorldObjectBuilder BuildHead(string path, float x, float y, string eyes) =>
        WorldObject.Sprite($"{path}-head").Named("head").At(x, y).Children(
            WorldObject.Sprite(eyes).Named("eyes"),
            WorldObject.Sprite($"{eyes}-closed").Named("eyes-closed"));

    /// <summary>Creates the animation of a standing cow.</summary>
    /// <remarks>Each tuple is a keyframe: the time in seconds, followed by the value.</remarks>
    private static Animation CreateCowIdleAnimation() => AddAwakeEyes(new Animation(seconds: 4.8f), blinkTime: 2.9f)
        .Fade("legs", (0, 1))
        .Fade("legs-folded", (0, 0))
        .Scale("body", (0, 1, 1), (1.2f, 1.012f, 1.025f), (2.4f, 1, 1), (3.6f, 1.012f, 1.025f), (4.8f, 1, 1))
        .Move("head", (0, 0, 0), (1.2f, 0, 0.03f), (2.4f, 0, 0), (3, -0.02f, -0.1f), (3.4f, -0.02f, -0.07f), (3.8f, -0.02f, -0.1f), (4.8f, 0, 0))
        .Rotate("head", (0, 0), (2.4f, 0), (3, 7), (3.8f, 7), (4.8f, 0))
        .Rotate("tail", (0, 0), (0.4f, 14), (0.8f, -8), (1.2f, 10), (1.7f, 0), (4.8f, 0));

    /// <summary>Creates the animation of a sleeping cow.</summary>
    /// <remarks>Each tuple is a keyframe: the time in seconds, followed by the value.</remarks>
    private static Animation CreateCowSleepAnimation() => AddClosedEyes(new Animation(seconds: 3.2f))
        .Fade("legs", (0, 0))
        .Fade("legs-folded", (0, 1))
        .Scale("shadow", (0, 1.12f, 1.12f))
        .Move("body", (0, 0, -0.16f))
        .Scale("body", (0, 1, 1), (1.6f, 1.015f, 1.035f), (3.2f, 1, 1))
        .Move("head", (0, 0, -0.26f), (1.6f, 0, -0.235f), (3.2f, 0, -0.26f))
        .Rotate("head", (0, 5))
        .Move("tail", (0, 0, -0.22f))
        .Rotate("tail", (0, 48));

    /// <summary>Creates the animation of a standing chicken.</summary>
    /// <remarks>Each tuple is a keyframe: the time in seconds, followed by the value.</remarks>
    private static Animation CreateChickenIdleAnimation() => AddAwakeEyes(new Animation(seconds: 3.6f), blinkTime: 0.9f)
        .Fade("legs", (0, 1))
        .Scale("body", (0, 1, 1), (0.9f, 1.01f, 1.02f), (1.8f, 1, 1), (2.7f, 1.01f, 1.02f), (3.6f, 1, 1))
        .Move("head", (0, 0, 0), (1.8f, 0, 0), (2, -0.08f, -0.22f), (2.2f, -0.06f, -0.12f), (2.4f, -0.08f, -0.22f), (2.7f, 0, 0), (3.6f, 0, 0))
        .Rotate("head", (0, 0), (0.3f, -5), (0.7f, 4), (1.1f, 0), (1.8f, 0), (2, 24), (2.2f, 14), (2.4f, 24), (2.7f, 0), (3.6f, 0))
        .Rotate("wing", (0, 0), (2.8f, 0), (2.95f, 16), (3.1f, 0), (3.25f, 16), (3.4f, 0), (3.6f, 0));

    /// <summary>Creates the animation of a sleeping chicken.</summary>
    /// <remarks>Each tuple is a keyframe: the time in seconds, followed by the value.</remarks>
    private static Animation CreateChickenSleepAnimation() => AddClosedEyes(new Animation(seconds: 2.8f))
        .Fade("legs", (0, 0))
        .Scale("shadow", (0, 1.1f, 1.1f))
        .Move("body", (0, 0, -0.16f))
        .Scale("body", (0, 1, 1), (1.4f, 1.015f, 1.04f), (2.8f, 1, 1))
        .Move("wing", (0, 0, -0.16f))
        .Move("head", (0, 0, -0.22f), (1.4f, 0, -0.2f), (2.8f, 0, -0.22f))
        .Rotate("head", (0, 6));

    /// <summary>Adds open eyes to an animation. They blink once at the given time.</summary>
    private static Animation AddAwakeEyes(Animation animation, float blinkTime) => animation
        .Fade("eyes", (0, 1))
        .Fade("eyes-closed", (0, 0))
        .Scale("eyes", (0, 1, 1), (blinkTime, 1, 1), (blinkTime + 0.07f, 1, 0.1f), (blinkTime + 0.14f, 1, 1));

    /// <summary>Adds closed eyes to an animation, and makes the marker above the animal float.</summary>
    private static Animation AddClosedEyes(Animation animation) => animation
        .Fade("eyes", (0, 0))
        .Fade("eyes-closed", (0, 1))
        .Move("marker", (0, 0, 0), (animation.Seconds / 2, 0.04f, 0.1f), (animation.Seconds, 0, 0));
}
