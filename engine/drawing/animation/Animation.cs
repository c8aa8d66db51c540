using System.Numerics;

namespace Nexo;

/// <summary>An animation state: keyframes for the parts of an object.</summary>
/// <remarks>
/// Parts are the named objects below an <see cref="Animator"/>. Except for opacities, all values are relative to the original state of the
/// part, so an animation can be used for every object that has parts with these names.
/// </remarks>
/// <example>
/// <code>
/// new Animation(seconds: 1.6f)
///     .Scale("body", (0, 1, 1), (0.8f, 1.04f, 0.96f), (1.6f, 1, 1))
///     .Rotate("head", (0, 0), (0.4f, 6), (0.8f, 0))
///     .Fade("smoke", (0, 0), (0.3f, 1), (1.6f, 0));
/// </code>
/// </example>
/// <param name="seconds">The duration in seconds.</param>
/// <param name="loops">Whether the animation repeats. Otherwise it stops at its last frame.</param>
public sealed class Animation(float seconds, bool loops = true)
{
    public float Seconds { get; } = seconds > 0
        ? seconds
        : throw new ArgumentOutOfRangeException(nameof(seconds), seconds, "The duration of an animation must be greater than 0.");

    public bool Loops => loops;

    internal List<AnimationTrack> Tracks { get; } = [];

    /// <summary>Moves a part along keyframes.</summary>
    /// <param name="keys">The times in seconds, and the offsets from the part's original position at these times.</param>
    public Animation Move(string partName, params ReadOnlySpan<(float Time, float X, float Y)> keys)
    {
        var (x, y) = SplitAxes(keys);
        return Add(
            partName,
            (target, time) => target.Object.LocalPosition = target.InitialPosition + new Vector3(x.Evaluate(time), y.Evaluate(time), 0),
            static target => target.Object.LocalPosition = target.InitialPosition);
    }

    /// <summary>Rotates a part along keyframes.</summary>
    /// <param name="keys">The times in seconds, and the counterclockwise angles relative to the part's original angle.</param>
    public Animation Rotate(string partName, params ReadOnlySpan<(float Time, float Degrees)> keys)
    {
        var angle = new Curve(keys);
        return Add(
            partName,
            (target, time) => target.Object.LocalAngles = target.InitialAngles + new Vector3(0, 0, angle.Evaluate(time)),
            static target => target.Object.LocalAngles = target.InitialAngles);
    }

    /// <summary>Scales a part along keyframes.</summary>
    /// <param name="keys">The times in seconds, and the factors for the part's original width and height.</param>
    public Animation Scale(string partName, params ReadOnlySpan<(float Time, float X, float Y)> keys)
    {
        var (x, y) = SplitAxes(keys);
        return Add(
            partName,
            (target, time) => target.Object.LocalScale = target.InitialScale * new Vector3(x.Evaluate(time), y.Evaluate(time), 1),
            static target => target.Object.LocalScale = target.InitialScale);
    }

    /// <summary>Changes the opacity of a part along keyframes. UI parts need a <see cref="GraphicGroup"/>.</summary>
    /// <param name="keys">The times in seconds, and the opacities from 0 (invisible) to 1.</param>
    public Animation Fade(string partName, params ReadOnlySpan<(float Time, float Alpha)> keys)
    {
        var alpha = new Curve(keys);
        return Add(
            partName,
            (target, time) => target.Fadable?.Alpha = alpha.Evaluate(time),
            static target => target.Fadable?.Alpha = 1);
    }

    private static (Curve X, Curve Y) SplitAxes(ReadOnlySpan<(float Time, float X, float Y)> keys)
    {
        var x = new (float, float)[keys.Length];
        var y = new (float, float)[keys.Length];
        for (var i = 0; i < keys.Length; i++)
        {
            x[i] = (keys[i].Time, keys[i].X);
            y[i] = (keys[i].Time, keys[i].Y);
        }

        return (new Curve(x), new Curve(y));
    }

    private Animation Add(string part, Action<AnimatedPart, float> apply, Action<AnimatedPart> reset)
    {
        Tracks.Add(new AnimationTrack(part, apply, reset));
        return this;
    }
}
