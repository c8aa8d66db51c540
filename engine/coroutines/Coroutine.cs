using System.Collections;

namespace Nexo;

/// <summary>An operation that a coroutine can wait for with <c>yield return</c>.</summary>
public interface IWaitable
{
    bool IsDone { get; }
}

/// <summary>Pauses a coroutine for some time when it is returned with <c>yield return</c>.</summary>
/// <remarks>
/// Coroutines can also yield null to wait for the next frame, or an <see cref="IWaitable"/> or another coroutine to wait for its end.
/// </remarks>
public abstract class Wait
{
    /// <summary>Waits until the current frame has been updated and laid out, just before it is drawn.</summary>
    public static Wait EndOfFrame { get; } = new FrameEnd();

    /// <summary>Waits for a number of seconds of game time, which stops while the time scale is 0.</summary>
    public static Wait Seconds(float seconds) => new Delay(seconds, isUnscaled: false);

    /// <summary>Waits for a number of seconds, regardless of the time scale.</summary>
    public static Wait RealSeconds(float seconds) => new Delay(seconds, isUnscaled: true);

    internal sealed class Delay(float seconds, bool isUnscaled) : Wait
    {
        public double DueTime => Now + seconds;

        public bool IsUnscaled => isUnscaled;

        private double Now => isUnscaled ? Time.ExactRealTime : Time.ExactGameTime;
    }

    private sealed class FrameEnd : Wait;
}

/// <summary>A running coroutine, which is a method that continues over several frames.</summary>
public sealed class Coroutine : IWaitable
{
    private readonly Stack<IEnumerator> _enumerators = new();
    private int _nextFrame;
    private double _dueTime;
    private bool _isUnscaled;
    private IWaitable? _awaitedOperation;

    internal Coroutine(Component? owner, IEnumerator steps)
    {
        Owner = owner;
        _enumerators.Push(steps);
    }

    public bool IsDone { get; private set; }

    internal Component? Owner { get; }

    internal bool WaitsForFrameEnd { get; private set; }

    /// <summary>Stops the coroutine permanently.</summary>
    public void Stop()
    {
        IsDone = true;
        _awaitedOperation = null;
    }

    internal bool IsDue()
    {
        // Coroutines that wait for the end of the frame are resumed by Coroutines.RunEndOfFrame.
        if (WaitsForFrameEnd || Time.Frame < _nextFrame)
        {
            return false;
        }

        if (_awaitedOperation != null)
        {
            return _awaitedOperation.IsDone;
        }

        var now = _isUnscaled ? Time.ExactRealTime : Time.ExactGameTime;
        return _dueTime <= now;
    }

    internal void Resume()
    {
        _awaitedOperation = null;
        _dueTime = 0;
        WaitsForFrameEnd = false;
        try
        {
            Advance();
        }
        catch (Exception e)
        {
            Stop();
            EngineConsole.LogException(e);
        }
    }

    private void Advance()
    {
        while (!IsDone)
        {
            var currentEnumerator = _enumerators.Peek();
            if (!currentEnumerator.MoveNext())
            {
                _enumerators.Pop();
                if (_enumerators.Count == 0)
                {
                    IsDone = true;
                }

                continue;
            }

            if (IsDone)
            {
                // The coroutine has stopped itself.
                return;
            }

            if (currentEnumerator.Current is not IEnumerator nested)
            {
                WaitFor(currentEnumerator.Current);
                return;
            }

            _enumerators.Push(nested);
        }
    }

    private void WaitFor(object? yielded)
    {
        _nextFrame = Time.Frame + 1;
        switch (yielded)
        {
            case null:
                break;
            case Wait.Delay delay:
                _dueTime = delay.DueTime;
                _isUnscaled = delay.IsUnscaled;
                break;
            case Wait:
                // The only other kind of wait is the end of the frame.
                WaitsForFrameEnd = true;
                break;
            case IWaitable operation:
                _awaitedOperation = operation;
                break;
            default:
                throw new InvalidOperationException($"A coroutine cannot wait for an object of the type {yielded.GetType().Name}.");
        }
    }
}
