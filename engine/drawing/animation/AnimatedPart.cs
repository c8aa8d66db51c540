using System.Numerics;

namespace Nexo;

/// <summary>The animation of one property of a part.</summary>
/// <param name="PartName">The name of the part.</param>
/// <param name="Apply">Sets the property to its value at a time in seconds.</param>
/// <param name="Reset">Restores the original value of the property. A faded part becomes opaque.</param>
internal sealed record AnimationTrack(string PartName, Action<AnimatedPart, float> Apply, Action<AnimatedPart> Reset);

/// <summary>An animated object with its original position, rotation and scale.</summary>
internal sealed class AnimatedPart(SceneObject part)
{
    public SceneObject Object => part;

    public IFadable? Fadable { get; } = part.Get<IFadable>();

    public Vector3 InitialPosition { get; } = part.LocalPosition;

    public Vector3 InitialAngles { get; } = part.LocalAngles;

    public Vector3 InitialScale { get; } = part.LocalScale;
}

/// <summary>A component with an opacity that is independent of its colours.</summary>
internal interface IFadable
{
    float Alpha { get; set; }
}
