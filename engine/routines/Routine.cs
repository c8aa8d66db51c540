using System.Collections;

namespace Nexo;

/// <summary>Something that a routine can wait for by yielding it.</summary>
public interface IOperation
{
    bool IsDone { get; }
}

/// <summary>What a routine yields to say when it goes on. Yielding nothing means the next frame; another routine or an operation, until it ends.</summary>
public abstract class Wait
{
    /// <summary>Goes on when this frame has been updated and laid out, before it is drawn.</summary>
    public static Wait EndOfFrame { get; } = new FrameEnd();

    /// <summary>Seconds of game time; stands still while the time scale is 0.</summary>
    public static Wait Seconds(float seconds) => new Delay(seconds, false);

    /// <summary>Seconds that pass whatever the time scale is.</summary>
    public static Wait RealSeconds(float seconds) => new Delay(seconds, true);

    internal sealed class Delay(float seconds, bool unscaled) : Wait
    {
        public double Due => Now + seconds;

        public bool Unscaled => unscaled;

        private double Now => unscaled ? Time.ExactRealTime : Time.ExactGameTime;
    }

    private sealed class FrameEnd : Wait;
}

/// <summary>The handle of a running routine.</summary>
public sealed class Routine : IOperation
{
    private readonly Stack<IEnumerator> _steps = new();
    private int _dueFrame;
    private double _dueTime;
    private bool _unscaled;
    private IOperation? _awaited;

    internal Routine(Component? owner, IEnumerator steps)
    {
        Owner = owner;
        _steps.Push(steps);
    }

    public bool IsDone { get; private set; }

    internal Component? Owner { get; }

    internal bool WaitsForFrameEnd { get; private set; }

    /// <summary>Ends the routine; it is never resumed.</summary>
    public void Stop()
    {
        IsDone = true;
        _awaited = null;
    }

    internal bool IsDue()
    {
        if (WaitsForFrameEnd || Time.Frame < _dueFrame)
        {
            return false;
        }

        return _awaited != null ? _awaited.IsDone : _dueTime <= (_unscaled ? Time.ExactRealTime : Time.ExactGameTime);
    }

    internal void Step()
    {
        _awaited = null;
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
            if (!_steps.Peek().MoveNext())
            {
                _steps.Pop();
                if (_steps.Count == 0)
                {
                    IsDone = true;
                }

                continue;
            }

            if (IsDone)
            {
                return;
            }

            if (_steps.Peek().Current is IEnumerator nested)
            {
                _steps.Push(nested);
                continue;
            }

            Await(_steps.Peek().Current);
            return;
        }
    }

    private void Await(object? yielded)
    {
        _dueFrame = Time.Frame + 1;
        switch (yielded)
        {
            case null:
                break;
            case Wait.Delay delay:
                _dueTime = delay.Due;
                _unscaled = delay.Unscaled;
                break;
            case Wait:
                WaitsForFrameEnd = true;
                break;
            case IOperation operation:
                _awaited = operation;
                break;
            default:
                throw new InvalidOperationException($"A routine cannot wait for a {yielded.GetType().Name}.");
        }
    }
}
