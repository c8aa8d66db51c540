using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Plays short feedback animations on a UI element: a red shake for "no", and a bounce when something is received.
/// </summary>
public sealed class FeedbackAnimation : Component
{
    private const float Duration = 0.5f;
    private const float ShakeDistance = 16;
    private const int ShakeCount = 4;
    private const float MinPaleness = 0.62f;
    private static readonly Vector2 SquashStrength = new(0.07f, 0.12f);
    private UiTransform _transform = null!;
    private GraphicGroup _graphics = null!;
    private Vector2 _restPosition;

    /// <summary>The position to which the shake animation has last moved the element.</summary>
    /// <remarks>
    /// If the element is elsewhere, other code has moved it, for example because the window was resized. The animation then continues from
    /// the new position.
    /// </remarks>
    private Vector2 _shakenPosition = new(float.NaN);

    /// <summary>Shakes the element and colours it red for a moment.</summary>
    public void PlayError()
    {
        if (!TryStart())
        {
            return;
        }

        Tweens.Value(0, 1, Duration, Show, Object);

        void Show(float progress)
        {
            SetOffset(ShakeDistance * (1 - progress) * MathF.Sin(progress * ShakeCount * MathF.Tau));
            var paleness = MinPaleness + ((1 - MinPaleness) * progress * progress);
            _graphics.Tint = new Color(1, paleness, paleness);
        }
    }

    /// <summary>Squashes the element for a moment, as if something had fallen into it.</summary>
    public void PlayReceived()
    {
        if (!TryStart())
        {
            return;
        }

        Tweens.Value(0, 1, Duration / 2, Squash, Object);

        void Squash(float progress) => _graphics.VisualScale = Vector2.One + (SquashStrength * MathF.Sin(progress * MathF.PI));
    }

    protected override void OnCreated()
    {
        _transform = Object.Get<UiTransform>()!;
        _graphics = Object.GetOrAdd<GraphicGroup>();
    }

    private void SetOffset(float offset)
    {
        var hasBeenMoved = _transform.AnchoredPosition != _shakenPosition;
        if (hasBeenMoved)
        {
            _restPosition = _transform.AnchoredPosition;
        }

        _shakenPosition = _restPosition + new Vector2(offset, 0);
        _transform.AnchoredPosition = _shakenPosition;
    }

    /// <summary>Resets the element before an animation. Returns false if the element is hidden, so that no animation is started.</summary>
    private bool TryStart()
    {
        if (!IsActive)
        {
            return false;
        }

        Tweens.Cancel(Object);
        SetOffset(0);
        _graphics.Tint = Color.White;
        _graphics.VisualScale = Vector2.One;
        return true;
    }
}
