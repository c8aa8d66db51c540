using System.Numerics;

namespace Nexo;

/// <summary>
/// How the parts of a thing move in one of its states, written as keys over time. Parts are named objects below the
/// <see cref="Animator"/>. Movements are relative to the part at rest, as it was before it was first animated, so one animation
/// serves every thing that has such parts.
/// </summary>
/// <example>
/// <code>
/// new Animation(seconds: 1.6f)
///     .Scale("body", (0, 1, 1), (0.8f, 1.04f, 0.96f), (1.6f, 1, 1))
///     .Turn("head", (0, 0), (0.4f, 6), (0.8f, 0))
///     .Fade("smoke", (0, 0), (0.3f, 1), (1.6f, 0));
/// </code>
/// </example>
/// <param name="seconds">The time from start to end.</param>
/// <param name="loops">Whether it begins again at its end, or stays there.</param>
public sealed class Animation(float seconds, bool loops = true)
{
    public float Seconds { get; } = seconds > 0 ? seconds : throw new ArgumentOutOfRangeException(nameof(seconds), seconds, "An animation takes time.");

    public bool Loops => loops;

    internal List<AnimationTrack> Tracks { get; } = [];

    /// <summary>Moves a part by so many units from its place at rest.</summary>
    public Animation Move(string part, params ReadOnlySpan<(float Time, float X, float Y)> keys)
    {
        var (x, y) = Split(keys);
        return Add(part, (p, time) => p.Object.LocalPosition = p.Position + new Vector3(x.At(time), y.At(time), 0), static p => p.Object.LocalPosition = p.Position);
    }

    /// <summary>Turns a part by so many degrees against the clock.</summary>
    public Animation Turn(string part, params ReadOnlySpan<(float Time, float Degrees)> keys)
    {
        var turn = new Curve(keys);
        return Add(part, (p, time) => p.Object.LocalAngles = p.Angles + new Vector3(0, 0, turn.At(time)), static p => p.Object.LocalAngles = p.Angles);
    }

    /// <summary>Scales a part to so many times its size at rest.</summary>
    public Animation Scale(string part, params ReadOnlySpan<(float Time, float X, float Y)> keys)
    {
        var (x, y) = Split(keys);
        return Add(part, (p, time) => p.Object.LocalScale = p.Scale * new Vector3(x.At(time), y.At(time), 1), static p => p.Object.LocalScale = p.Scale);
    }

    /// <summary>Fades a part between 0, unseen, and 1; in the interface it needs a <see cref="GraphicGroup"/>.</summary>
    public Animation Fade(string part, params ReadOnlySpan<(float Time, float Alpha)> keys)
    {
        var alpha = new Curve(keys);
        return Add(part, (p, time) => p.Fadable?.Alpha = alpha.At(time), static p => p.Fadable?.Alpha = 1);
    }

    private static (Curve X, Curve Y) Split(ReadOnlySpan<(float Time, float X, float Y)> keys)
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

    private Animation Add(string part, Action<AnimatedPart, float> apply, Action<AnimatedPart> rest)
    {
        Tracks.Add(new AnimationTrack(part, apply, rest));
        return this;
    }
}
