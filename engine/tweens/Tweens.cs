using System.Numerics;

namespace Nexo;

/// <summary>Changes values over game time, which stops while the time scale is 0.</summary>
/// <remarks>If several tweens change the same value, they are applied in the order in which they were started.</remarks>
public static partial class Tweens
{
    private static bool _isCompletingAll;

    private static List<Tween> Running => Stage.Current.Tweens;

    /// <summary>Moves an object to a world position.</summary>
    public static Tween MoveTo(SceneObject target, Vector3 position, float seconds) => Start(
        target,
        seconds,
        () => target.Position,
        (progress, start) => target.Position = Vector3.Lerp(start, position, progress));

    public static Tween MoveX(SceneObject target, float x, float seconds) => Start(
        target,
        seconds,
        () => target.Position,
        (progress, start) => target.Position = target.Position with { X = float.Lerp(start.X, x, progress) });

    public static Tween MoveY(SceneObject target, float y, float seconds) => Start(
        target,
        seconds,
        () => target.Position,
        (progress, start) => target.Position = target.Position with { Y = float.Lerp(start.Y, y, progress) });

    public static Tween MoveLocalY(SceneObject target, float y, float seconds) => Start(
        target,
        seconds,
        () => target.LocalPosition,
        (progress, start) => target.LocalPosition = target.LocalPosition with { Y = float.Lerp(start.Y, y, progress) });

    public static Tween Scale(SceneObject target, Vector3 scale, float seconds) => Start(
        target,
        seconds,
        () => target.LocalScale,
        (progress, start) => target.LocalScale = Vector3.Lerp(start, scale, progress));

    /// <summary>Rotates an object around the z axis to an angle in degrees.</summary>
    public static Tween Rotate(SceneObject target, float degrees, float seconds) => Start(
        target,
        seconds,
        () => target.LocalAngles,
        (progress, start) => target.LocalAngles = target.LocalAngles with { Z = float.Lerp(start.Z, degrees, progress) });

    /// <summary>Changes a number gradually, and calls an action with each new value.</summary>
    public static Tween Value(float from, float to, float seconds, Action<float> update, SceneObject? target = null) => Start(
        target,
        seconds,
        getStartValue: null,
        setValue: (progress, _) => update(float.Lerp(from, to, progress)));

    /// <summary>Calls an action after a delay in seconds of game time, at the earliest in the next frame.</summary>
    public static Tween CallAfter(float seconds, Action action, SceneObject? target = null) =>
        Start(target, seconds, getStartValue: null, setValue: null).OnComplete(action);

    /// <summary>Starts a tween for any value.</summary>
    /// <param name="getStartValue">Returns the start value when the tween starts.</param>
    /// <param name="setValue">Sets the value. Receives the completed fraction, which ends at 1, and the start value.</param>
    public static Tween Start(SceneObject? target, float seconds, Func<Vector3>? getStartValue, Action<float, Vector3>? setValue)
    {
        var tween = new Tween(target, seconds, getStartValue, setValue);
        if (_isCompletingAll)
        {
            // CompleteAll iterates over the list, and no tween may be running afterwards.
            tween.Cancel();
        }
        else
        {
            Running.Add(tween);
        }

        return tween;
    }

    public static bool IsTweening(SceneObject target)
    {
        foreach (var tween in Running)
        {
            if (tween.Target == target && !tween.IsDone)
            {
                return true;
            }
        }

        return false;
    }

    /// <summary>Cancels all tweens of an object, without calling their completion actions.</summary>
    public static void Cancel(SceneObject target)
    {
        foreach (var tween in Running)
        {
            if (tween.Target == target)
            {
                tween.Cancel();
            }
        }
    }

    /// <summary>Ends all tweens and calls their completion actions. Tweens that are started by these actions are cancelled.</summary>
    public static void CompleteAll()
    {
        if (_isCompletingAll)
        {
            return;
        }

        _isCompletingAll = true;
        try
        {
            foreach (var tween in Running)
            {
                tween.CompleteNow();
            }

            Running.Clear();
        }
        finally
        {
            _isCompletingAll = false;
        }
    }

    internal static void Advance()
    {
        var running = Running;

        // Tweens that are started in the meantime are not advanced in this frame. The list is cleared if a callback completes all tweens.
        var count = running.Count;
        for (var i = 0; i < count && i < running.Count; i++)
        {
            running[i].Advance(Time.DeltaTime);
        }

        running.RemoveAll(static tween => tween.IsDone);
    }
}
