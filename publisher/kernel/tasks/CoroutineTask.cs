using System.Collections;
using Nexo;

namespace Quenza.Core.Tasks;

/// <summary>A task that runs an engine coroutine. Once the task has ended for any reason, the coroutine runs no further steps.</summary>
internal sealed class CoroutineTask
{
    private readonly TaskCompletionSource<bool> _source = new();
    private readonly Stack<IEnumerator> _coroutines = new();
    private readonly CancellationToken _cancellationToken;

    public CoroutineTask(IEnumerator coroutine, CancellationToken cancellationToken)
    {
        _coroutines.Push(coroutine);
        _cancellationToken = cancellationToken;
    }

    public Task Task => _source.Task;

    private bool IsEnded => _cancellationToken.IsCancellationRequested || Task.IsCompleted;

    public void Cancel() => _source.TrySetCanceled();

    /// <summary>Links the task to its token: cancelling the token cancels the task immediately, on the same thread.</summary>
    public void LinkCancellationToken()
    {
        var registration = _cancellationToken.Register(Cancel);
        Task.ContinueWhenEnded(() => registration.Unregister());
    }

    /// <summary>
    /// Returns the coroutine to pass to the engine. It runs the original coroutine and yields the objects that it waits for.
    /// </summary>
    public IEnumerator Run()
    {
        while (!IsEnded && _coroutines.Count > 0)
        {
            var isWaiting = RunNextStep();
            if (isWaiting)
            {
                yield return _coroutines.Peek().Current;
            }
        }

        if (_cancellationToken.IsCancellationRequested)
        {
            _source.TrySetCanceled();
        }
        else
        {
            _source.TrySetResult(true);
        }
    }

    /// <summary>Runs the next step of the innermost coroutine. Returns whether the coroutine is now waiting for something.</summary>
    private bool RunNextStep()
    {
        try
        {
            var innermost = _coroutines.Peek();
            if (!innermost.MoveNext())
            {
                _coroutines.Pop();
                return false;
            }

            // Nested coroutines are run here, because the engine would not forward their exceptions to the task.
            if (innermost.Current is IEnumerator nested)
            {
                _coroutines.Push(nested);
                return false;
            }

            if (innermost.Current is not (null or Wait or IWaitable))
            {
                throw new InvalidOperationException($"A coroutine cannot wait for a {innermost.Current.GetType().Name}.");
            }

            return true;
        }
        catch (Exception e)
        {
            _source.TrySetException(e);
            return false;
        }
    }
}
