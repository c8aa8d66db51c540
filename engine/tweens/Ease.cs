namespace Nexo;

/// <summary>The easing functions of tweens, which determine how a value accelerates and slows down.</summary>
public enum Ease
{
    Linear,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    OutCubic,

    /// <summary>Slightly overshoots the end value, and then settles back to it.</summary>
    OutBack,
}

internal static class Easing
{
    private const float Overshoot = 1.70158f;

    /// <summary>
    /// Converts the elapsed fraction of the time to the completed fraction of the change. Both go from 0 to 1, but
    /// <see cref="Ease.OutBack"/> exceeds 1 in between.
    /// </summary>
    public static float Apply(this Ease ease, float t) => ease switch
    {
        Ease.InOutSine => (1 - MathF.Cos(MathF.PI * t)) / 2,
        Ease.InQuad => t * t,
        Ease.OutQuad => t * (2 - t),
        Ease.InOutQuad => t < 0.5f ? 2 * t * t : 1 - (2 * (1 - t) * (1 - t)),
        Ease.OutCubic => 1 - ((1 - t) * (1 - t) * (1 - t)),
        Ease.OutBack => 1 + ((Overshoot + 1) * Cube(t - 1)) + (Overshoot * (t - 1) * (t - 1)),
        _ => t,
    };

    private static float Cube(float x) => x * x * x;
}
