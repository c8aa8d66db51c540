using System.Numerics;

namespace Nexo;

/// <summary>Plays a short animation with a slight overshoot each time its object is shown. The object can be touched immediately.</summary>
public sealed class PopIn : Component
{
    private const float Smallest = 0.7f;
    private Spring _shown = new(500, 0.55f);
    private bool _isMoving;

    protected override void OnEnabled()
    {
        _isMoving = true;
        _shown.Value = 0;
        _shown.Speed = 0;
        Show();
    }

    protected override void OnUpdate()
    {
        if (!_isMoving)
        {
            return;
        }

        _shown.Move(1, Time.UnscaledDeltaTime);
        Show();
        if (_shown.IsAtRest(1, 0.002f))
        {
            Rest();
        }
    }

    /// <summary>Finishes the animation, because the object would otherwise stay half visible below a web page or video.</summary>
    protected override void OnPause(bool paused) => Rest();

    private void Rest()
    {
        _isMoving = false;
        _shown.Value = 1;
        Show();
    }

    private void Show()
    {
        var group = Object.GetOrAdd<GraphicGroup>();
        group.Alpha = Math.Clamp(_shown.Value * 2, 0, 1);
        group.Squash = new Vector2(Smallest + ((1 - Smallest) * _shown.Value));
    }
}
