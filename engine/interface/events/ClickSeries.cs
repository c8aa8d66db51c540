using System.Numerics;

namespace Nexo;

/// <summary>
/// Knows a quick second press of a player who clicks everything twice. It belongs to what the first one was meant for, and answers
/// nothing when something else has come to its place since: what lies below a closed window, or a window that has just opened.
/// </summary>
internal struct ClickSeries
{
    private const float Distance = 40;
    private static readonly TimeSpan Longest = TimeSpan.FromSeconds(0.5);

    private bool _isRunning;
    private long _time;
    private Vector2 _point;
    private SceneObject? _target;

    /// <summary>Whether a press came too soon to be meant for its target.</summary>
    /// <param name="point">Where it is.</param>
    /// <param name="target">What it would reach in the interface; none for the farm.</param>
    public bool IsStray(Vector2 point, SceneObject? target)
    {
        // By the clock, because what covers the game has a time of its own.
        var now = Clock.Source.GetTimestamp();
        var isStray = _isRunning && target != _target && Clock.Source.GetElapsedTime(_time, now) < Longest && Vector2.Distance(point, _point) < Distance;
        if (!isStray)
        {
            (_isRunning, _time, _point, _target) = (true, now, point, target);
        }

        return isStray;
    }

    /// <summary>The press has become a click, which is when its target goes.</summary>
    public void Answer() => _time = Clock.Source.GetTimestamp();

    /// <summary>Forgets the last press, as it was none of a click: things move under a finger that drags them.</summary>
    public void End() => _isRunning = false;
}
