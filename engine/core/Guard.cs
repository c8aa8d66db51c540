namespace Nexo;

/// <summary>Runs callbacks so that an exception is logged and ends that callback only, never the frame.</summary>
public static class Guard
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

    /// <summary>Logs the error of a task that nobody awaits, on the thread and in the moment in which it fails.</summary>
    public static void Watch(Task task) => task.ContinueWith(
        static failed => Tell(failed.Exception!),
        CancellationToken.None,
        TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously,
        TaskScheduler.Default);

    /// <summary>Logs why a task has failed. One that was given up, as at the end of the program, has nothing to tell.</summary>
    public static void Tell(AggregateException failure)
    {
        if (failure.InnerException is { } error and not OperationCanceledException)
        {
            EngineConsole.LogException(error);
        }
    }

    /// <summary>Calls each listener of an event in the order in which they were added.</summary>
    public static void Raise(Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            Run(listener);
        }
    }

    /// <summary>Calls each listener of an event in the order in which they were added.</summary>
    public static void Raise(EventHandler? listeners, object? sender)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            Run(() => listener(sender, EventArgs.Empty));
        }
    }

    /// <summary>Calls each listener of an event in the order in which they were added.</summary>
    public static void Raise<T>(EventHandler<T>? listeners, object? sender, T args)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            Run(() => listener(sender, args));
        }
    }

    /// <summary>Calls each listener of an event in the order in which they were added.</summary>
    public static void Raise<T>(Action<T>? listeners, T argument)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            Run(listener, argument);
        }
    }
}
