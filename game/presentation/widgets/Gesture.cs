using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Plays short feedback animations on a part of the display: a red shake for "no", and a bounce when something is received.
/// </summary>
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

    /// <summary>
    /// The position that the animation has set last. If the current position differs, something else has moved the part, for example
    /// because the window was resized, and the animation continues from there.
    /// </summary>
    private Vector2 _shaken = new(float.NaN);

    /// <summary>Shakes the part and colours it red for a moment.</summary>
    public void Refuse()
    {
        if (!Begin())
        {
            return;
        }

        Tweens.Value(0, 1, Seconds, Show, Object);

        void Show(float progress)
        {
            Shake(Way * (1 - progress) * MathF.Sin(progress * Shakes * MathF.Tau));
            var paleness = Paleness + ((1 - Paleness) * progress * progress);
            _look.Tint = new Color(1, paleness, paleness);
        }
    }

    /// <summary>Squashes the part for a moment, as if something had fallen into it.</summary>
    public void Take()
    {
        if (!Begin())
        {
            return;
        }

        Tweens.Value(0, 1, Seconds / 2, progress => _look.Squash = Vector2.One + (Give * MathF.Sin(progress * MathF.PI)), Object);
    }

    protected override void OnCreated()
    {
        _part = Object.Get<Rectangle>()!;
        _look = Object.GetOrAdd<GraphicGroup>();
    }

    private void Shake(float offset)
    {
        var hasBeenMoved = _part.AnchoredPosition != _shaken;
        if (hasBeenMoved)
        {
            _place = _part.AnchoredPosition;
        }

        _shaken = _place + new Vector2(offset, 0);
        _part.AnchoredPosition = _shaken;
    }

    /// <summary>
    /// Resets the part before an animation. Returns false if the part is hidden, because then the animation is pointless.
    /// </summary>
    private bool Begin()
    {
        if (!IsActive)
        {
            return false;
        }

        Tweens.Cancel(Object);
        Shake(0);
        _look.Tint = Color.White;
        _look.Squash = Vector2.One;
        return true;
    }
}
