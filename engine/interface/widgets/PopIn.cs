using System.Numerics;

namespace Nexo;

/// <summary>Plays a short animation with a slight overshoot each time its object is shown. The object can be touched immediately.</summary>
public sealed class PopIn : Component
{
    private const float InitialScale = 0.7f;

    /// <summary>The progress of the animation from 0 to 1. Slightly exceeds 1 before the animation ends.</summary>
    private Spring _progress = new(stiffness: 500, damping: 0.55f);
    private bool _isAnimating;

    protected override void OnEnabled()
    {
        _isAnimating = true;
        _progress.Value = 0;
        _progress.Speed = 0;
        ApplyProgress();
    }

    protected override void OnUpdate()
    {
        if (!_isAnimating)
        {
            return;
        }

        _progress.Advance(target: 1, Time.UnscaledDeltaTime);
        ApplyProgress();
        if (_progress.IsAtRest(target: 1, tolerance: 0.002f))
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
        _progress.Value = 1;
        ApplyProgress();
    }

    private void ApplyProgress()
    {
        var group = Object.GetOrAdd<GraphicGroup>();
        group.Alpha = Math.Clamp(_progress.Value * 2, 0, 1);
        group.VisualScale = new Vector2(InitialScale + ((1 - InitialScale) * _progress.Value));
    }
}
