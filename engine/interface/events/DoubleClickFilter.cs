using System.Numerics;

namespace Nexo;

/// <summary>Detects the second press of an accidental double click.</summary>
/// <remarks>
/// Some players double-click everything. If the first click opens or closes a window, the second press would hit a different element at the
/// same position, so that press must be ignored.
/// </remarks>
internal struct DoubleClickFilter
{
    /// <summary>The maximum distance between the two presses of a double click, in screen units.</summary>
    private const float MaxDistance = 40;
    private static readonly TimeSpan MaxInterval = TimeSpan.FromSeconds(0.5);

    private bool _hasPress;
    private long _pressTime;
    private Vector2 _pressPoint;
    private SceneObject? _pressTarget;

    /// <summary>
    /// Returns whether to accept a press, and stores accepted presses for comparison with the next one. The second press of a double click
    /// is rejected if the first press had a different target.
    /// </summary>
    /// <param name="point">The position of the press.</param>
    /// <param name="target">The UI element at this position, or null for the game world.</param>
    public bool TryAccept(Vector2 point, SceneObject? target)
    {
        // Uses the real clock, because overlays have a game time of their own.
        var now = Clock.Source.GetTimestamp();
        var isSoon = _hasPress && Clock.Source.GetElapsedTime(_pressTime, now) < MaxInterval;
        var isClose = Vector2.Distance(point, _pressPoint) < MaxDistance;
        if (isSoon && isClose && target != _pressTarget)
        {
            return false;
        }

        _hasPress = true;
        _pressTime = now;
        _pressPoint = point;
        _pressTarget = target;
        return true;
    }

    /// <summary>Restarts the time limit for the second press of a double click. Called when the first press becomes a click.</summary>
    /// <remarks>
    /// The click may open or close a window, however long the first press was held. The time limit therefore starts at the click.
    /// </remarks>
    public void RestartInterval() => _pressTime = Clock.Source.GetTimestamp();

    /// <summary>
    /// Discards the last press. Called, for example, when the press becomes a drag, because a drag moves elements under the finger.
    /// </summary>
    public void Reset() => _hasPress = false;
}
