using System.Numerics;

namespace Nexo;

/// <summary>Plays a short animation with a slight overshoot each time its object is shown. The object can be touched immediately.</summary>
public sealed class PopIn : Component
{
    private const float InitialScale = 0.7f;
    private Spring _scale = new(stiffness: 500, damping: 0.55f);
    private bool _isAnimating;

    protected override void OnEnabled()
    {
        _isAnimating = true;
        _scale.Value = 0;
        _scale.Speed = 0;
        ApplyScale();
    }

    protected override void OnUpdate()
    {
        if (!_isAnimating)
        {
            return;
        }

        _scale.Advance(1, Time.UnscaledDeltaTime);
        ApplyScale();
        if (_scale.IsAtRest(1, tolerance: 0.002f))
        {
            FinishAnimation();
        }
    }

    /// <summary>
    /// Finishes the animation when the game is paused, because the object would otherwise stay half visible below a web page or video.
    /// </summary>
    protected override void OnPause(bool paused) => FinishAnimation();

    private void FinishAnimation()
    {
        _isAnimating = false;
        _scale.Value = 1;
        ApplyScale();
    }

    private void ApplyScale()
    {
        var group = Object.GetOrAdd<GraphicGroup>();
        group.Alpha = Math.Clamp(_scale.Value * 2, 0, 1);
        group.VisualScale = new Vector2(InitialScale + ((1 - InitialScale) * _scale.Value));
    }
}
