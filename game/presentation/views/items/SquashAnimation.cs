using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Animates an item that is pressed, lifted or dropped. The item stretches around the point where it touches the ground.</summary>
public sealed class SquashAnimation : Component
{
    private const float LiftHeight = 0.2f;
    private const float FallDuration = 0.1f;
    private const float SwingDuration = 0.45f;
    private Vector3 _normalPosition;
    private Vector3 _restPosition;

    /// <summary>Squeezes the item, which then swings back to its normal shape.</summary>
    /// <param name="strength">How strongly the item is squeezed, from 0 to 1. At 1, the item loses about 70% of its height.</param>
    public void Squash(float strength)
    {
        Tweens.Cancel(Object);
        Object.LocalPosition = _restPosition;
        Tweens.Start(Object, SwingDuration, null, (progress, _) =>
        {
            // The item swings one and a half times, with decreasing amplitude.
            var remainingFraction = 1 - progress;
            var stretch = strength * remainingFraction * remainingFraction * MathF.Sin(progress * MathF.PI * 3);
            Object.LocalScale = new Vector3(1 + stretch, 1 - stretch, 1);
        });
    }

    /// <summary>Animates the item falling from an offset to its normal position.</summary>
    /// <param name="offset">The start of the fall, relative to the normal position.</param>
    public void DropFrom(Vector3 offset)
    {
        Tweens.Cancel(Object);
        _restPosition = _normalPosition;
        Object.LocalScale = Vector3.One;
        Object.LocalPosition = _normalPosition + offset;
        Tweens.Start(Object, FallDuration, null, (progress, _) => Object.LocalPosition = _normalPosition + (offset * (1 - progress)))
            .WithEase(Ease.InQuad)
            .OnComplete(() => Squash(strength: 0.25f));
    }

    /// <summary>Raises the item above the ground.</summary>
    public void Lift()
    {
        Tweens.Cancel(Object);
        _restPosition = _normalPosition + new Vector3(0, LiftHeight, 0);
        Object.LocalPosition = _restPosition;
        Object.LocalScale = Vector3.One;
    }

    /// <summary>Stops all animations and restores the normal position and size.</summary>
    public void StopAndReset()
    {
        Tweens.Cancel(Object);
        _restPosition = _normalPosition;
        Object.LocalPosition = _normalPosition;
        Object.LocalScale = Vector3.One;
    }

    protected override void OnCreated()
    {
        _normalPosition = Object.LocalPosition;
        _restPosition = _normalPosition;
    }
}
