using System.Collections;
using Nexo;

namespace Quenza.Core.Tasks;

/// <summary>A task for an engine routine. Whoever ends it first decides the outcome, and the routine takes no step after that.</summary>
internal sealed class RoutineTask
{
    private readonly TaskCompletionSource<bool> _source = new();
    private readonly Stack<IEnumerator> _steps = new();
    private readonly CancellationToken _cancellationToken;

    public RoutineTask(IEnumerator routine, CancellationToken cancellationToken)
    {
        _steps.Push(routine);
        _cancellationToken = cancellationToken;
    }

    public Task Task => _source.Task;

    private bool IsOver => _cancellationToken.IsCancellationRequested || Task.IsCompleted;

    public void Cancel() => _source.TrySetCanceled();

    /// <summary>Ends the task as soon as its token is cancelled, on the cancelling thread.</summary>
    public void Watch()
    {
        var registration = _cancellationToken.Register(Cancel);
        Task.OnEnd(() => registration.Unregister());
    }

    /// <summary>The routine for the engine: it waits for what the inner one waits for.</summary>
    public IEnumerator Run()
    {
        while (!IsOver && _steps.Count > 0)
        {
            if (Step())
            {
                yield return _steps.Peek().Current;
            }
        }

        _ = _cancellationToken.IsCancellationRequested ? _source.TrySetCanceled() : _source.TrySetResult(true);
    }

    /// <summary>Moves the innermost routine on; true when it now waits for something.</summary>
    private bool Step()
    {
        try
        {
            var innermost = _steps.Peek();
            if (!innermost.MoveNext())
            {
                _steps.Pop();
                return false;
            }

            // The engine would run a nested routine by itself, and its exception would never reach the task.
            if (innermost.Current is IEnumerator nested)
            {
                _steps.Push(nested);
                return false;
            }

            return innermost.Current is null or Wait or IOperation
                ? true
                : throw new InvalidOperationException($"A routine cannot wait for a {innermost.Current.GetType().Name}.");
        }
        catch (Exception e)
        {
            _source.TrySetException(e);
            return false;
        }
    }
}
