namespace Nexo;

/// <summary>Runs callbacks and logs their exceptions, so that a failing callback does not end the frame.</summary>
public static class SafeInvoker
{
    public static void Run(Action callback)
    {
        try
        {
            callback();
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
        }
    }

    public static void Run<T>(Action<T> callback, T argument)
    {
        try
        {
            callback(argument);
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
        }
    }

    /// <summary>Logs the exception of a task that is not awaited, as soon as the task fails and on the same thread.</summary>
    public static void FireAndForget(Task task) => task.ContinueWith(
        static failed => LogFailure(failed.Exception!),
        CancellationToken.None,
        TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously,
        TaskScheduler.Default);

    /// <summary>Logs the exception of a failed task, unless the task was cancelled.</summary>
    public static void LogFailure(AggregateException failure)
    {
        if (failure.InnerException is { } error and not OperationCanceledException)
        {
            EngineConsole.LogException(error);
        }
    }

    /// <summary>
    /// Calls the listeners of an event in the order in which they were added. An exception is logged, and the remaining listeners are still
    /// called.
    /// </summary>
    public static void Raise(Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            Run(listener);
        }
    }

    /// <inheritdoc cref="Raise(Action)"/>
    public static void Raise(EventHandler? listeners, object? sender)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            Run(() => listener(sender, EventArgs.Empty));
        }
    }

    /// <inheritdoc cref="Raise(Action)"/>
    public static void Raise<T>(EventHandler<T>? listeners, object? sender, T args)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            Run(() => listener(sender, args));
        }
    }

    /// <inheritdoc cref="Raise(Action)"/>
    public static void Raise<T>(Action<T>? listeners, T argument)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            Run(listener, argument);
        }
    }
}
