using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets a part of the display say yes or no without words. It rests until it is asked.</summary>
public sealed class Gesture : Component
{
    private const float Seconds = 0.5f;
    private const float Way = 16;
    private const int Shakes = 4;
    private const float Paleness = 0.62f;
    private static readonly Vector2 Give = new(0.07f, 0.12f);
    private Rectangle _part = null!;
    private GraphicGroup _look = null!;
    private Vector2 _place;

    /// <summary>Where the shaking has put the part. Whatever else moves it, such as a window of another shape, gives it a new place.</summary>
    private Vector2 _shaken = new(float.NaN);

    /// <summary>Shakes its head and blushes.</summary>
    public void Refuse()
    {
        if (!Begin())
        {
            return;
        }

        Tweens.Value(0, 1, Seconds, time =>
        {
            Shake(Way * (1 - time) * MathF.Sin(time * Shakes * MathF.Tau));
            var pale = Paleness + ((1 - Paleness) * time * time);
            _look.Tint = new Color(1, pale, pale);
        }, Object);
    }

    /// <summary>Gives way for a moment, as a purse into which something falls.</summary>
    public void Take()
    {
        if (Begin())
        {
            Tweens.Value(0, 1, Seconds / 2, time => _look.VisualScale = Vector2.One + (Give * MathF.Sin(time * MathF.PI)), Object);
        }
    }

    protected override void OnCreated()
    {
        _part = Object.Get<Rectangle>()!;
        _look = Object.GetOrAdd<GraphicGroup>();
    }

    private void Shake(float way)
    {
        _place = _part.AnchoredPosition == _shaken ? _place : _part.AnchoredPosition;
        _part.AnchoredPosition = _shaken = _place + new Vector2(way, 0);
    }

    /// <summary>Nobody sees it while another menu hides the display.</summary>
    private bool Begin()
    {
        if (IsActive)
        {
            Tweens.Cancel(Object);
            Shake(0);
            (_look.Tint, _look.VisualScale) = (Color.White, Vector2.One);
        }

        return IsActive;
    }
}
