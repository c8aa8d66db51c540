using System.Numerics;

namespace Nexo;

/// <summary>One movement of one part: its pose at a time, and the way back to rest.</summary>
internal sealed record AnimationTrack(string Part, Action<AnimatedPart, float> Apply, Action<AnimatedPart> Rest);

/// <summary>An object that is animated, and how it was at rest.</summary>
internal sealed class AnimatedPart(SceneObject part)
{
    public SceneObject Object => part;

    public IFadable? Fadable { get; } = part.Get<IFadable>();

    public Vector3 Position { get; } = part.LocalPosition;

    public Vector3 Angles { get; } = part.LocalAngles;

    public Vector3 Scale { get; } = part.LocalScale;
}

/// <summary>A component that can be made transparent without touching its colours.</summary>
internal interface IFadable
{
    float Alpha { get; set; }
}
