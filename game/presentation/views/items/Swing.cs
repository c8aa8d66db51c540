using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Animates an item that is pressed, lifted or dropped. The item stretches around the point where it touches the ground.</summary>
public sealed class Swing : Component
{
    private const float Height = 0.2f;
    private const float FallSeconds = 0.1f;
    private const float SwingSeconds = 0.45f;
    private Vector3 _home;
    private Vector3 _place;

    /// <summary>Squeezes the item, which then swings back to its normal shape.</summary>
    /// <param name="strength">The part of its height by which the item is squeezed, from 0 to 1.</param>
    public void Press(float strength)
    {
        Tweens.Cancel(Object);
        Object.LocalPosition = _place;
        Tweens.Start(Object, SwingSeconds, null, (part, _) =>
        {
            var left = 1 - part;
            var pressed = strength * left * left * MathF.Sin(part * MathF.PI * 3);
            Object.LocalScale = new Vector3(1 + pressed, 1 - pressed, 1);
        });
    }

    /// <summary>Lets the item fall to its normal position.</summary>
    /// <param name="away">The start of the fall, relative to the normal position.</param>
    public void FallFrom(Vector3 away)
    {
        Tweens.Cancel(Object);
        _place = _home;
        Object.LocalScale = Vector3.One;
        Object.LocalPosition = _home + away;
        Tweens.Start(Object, FallSeconds, null, (part, _) => Object.LocalPosition = _home + (away * (1 - part)))
            .WithEase(Ease.InQuad)
            .OnComplete(() => Press(0.25f));
    }

    /// <summary>Raises the item above the ground.</summary>
    public void Lift()
    {
        Tweens.Cancel(Object);
        Object.LocalScale = Vector3.One;
        Object.LocalPosition = _place = _home + new Vector3(0, Height, 0);
    }

    /// <summary>Stops all animations and restores the normal position and size.</summary>
    public void Rest()
    {
        Tweens.Cancel(Object);
        _place = _home;
        (Object.LocalPosition, Object.LocalScale) = (_home, Vector3.One);
    }

    protected override void OnCreated() => _home = _place = Object.LocalPosition;
}
