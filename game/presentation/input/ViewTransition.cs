using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Moves the view smoothly to a new position when the farm has grown. Waits until the player is not touching or reading anything, so that
/// no field moves away from under a finger or from the arrow of a lesson.
/// </summary>
/// <param name="moveToTarget">Moves the view to its new position immediately.</param>
internal sealed class ViewTransition(Action moveToTarget)
{
    /// <summary>
    /// How long the player must be inactive before the view starts to move, in seconds. The pauses of a player who taps several fields in a
    /// row are shorter.
    /// </summary>
    private const float RestDuration = 0.7f;
    private const float MovementDuration = 1.6f;

    private (Vector3 Position, float HalfHeight) _startView;
    private (Vector3 Position, float HalfHeight) _targetView;

    /// <summary>The time since the player's last activity, in seconds.</summary>
    private float _idleTime;

    private static (Vector3 Position, float HalfHeight) CurrentView
    {
        get => (Camera.Main.Object.Position, Camera.Main.HalfHeight);
        set
        {
            Camera.Main.Object.Position = value.Position;
            Camera.Main.HalfHeight = value.HalfHeight;
        }
    }

    /// <summary>
    /// Continues the movement of the view if the player is idle, and returns whether the view is moving. Must be called every frame.
    /// </summary>
    public bool Update(bool isPlayerIdle)
    {
        var previousIdleTime = _idleTime;
        _idleTime = isPlayerIdle ? MathF.Min(_idleTime + Time.UnscaledDeltaTime, RestDuration + MovementDuration) : 0;

        // The idle time stops at its maximum when the movement has ended.
        var isIdleTimeUnchanged = _idleTime == previousIdleTime;
        if (_idleTime < RestDuration || isIdleTimeUnchanged)
        {
            return false;
        }

        var isStart = previousIdleTime < RestDuration;
        if (isStart)
        {
            // The target is known only after the view has moved there. The last lines of this method move the view back before it is drawn.
            _startView = CurrentView;
            moveToTarget();
            _targetView = CurrentView;
        }

        // Accelerate and decelerate smoothly.
        var timeFraction = (_idleTime - RestDuration) / MovementDuration;
        var progress = timeFraction * timeFraction * (3 - (2 * timeFraction));
        var position = Vector3.Lerp(_startView.Position, _targetView.Position, progress);
        var halfHeight = float.Lerp(_startView.HalfHeight, _targetView.HalfHeight, progress);
        CurrentView = (position, halfHeight);
        return _startView != _targetView;
    }
}
