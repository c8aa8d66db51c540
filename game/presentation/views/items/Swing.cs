using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets a thing give way and swing back about the point on which it stands.</summary>
public sealed class Swing : Component
{
    private const float Height = 0.2f;
    private const float FallSeconds = 0.1f;
    private const float SwingSeconds = 0.45f;
    private Vector3 _home;
    private Vector3 _place;

    /// <summary>Presses the thing down; it swings until it rests.</summary>
    /// <param name="strength">The part of its height that it gives way.</param>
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

    /// <summary>Lets the thing come down from where it was held.</summary>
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

    /// <summary>Holds the thing above the ground.</summary>
    public void Lift()
    {
        Tweens.Cancel(Object);
        Object.LocalScale = Vector3.One;
        Object.LocalPosition = _place = _home + new Vector3(0, Height, 0);
    }

    /// <summary>Ends all motion.</summary>
    public void Rest()
    {
        Tweens.Cancel(Object);
        _place = _home;
        (Object.LocalPosition, Object.LocalScale) = (_home, Vector3.One);
    }

    protected override void OnCreated() => _home = _place = Object.LocalPosition;
}
