namespace Nexo;

/// <summary>The thread on which the game runs. Other threads can post work to it.</summary>
public static class MainThread
{
    private static int _id;

    /// <summary>Whether the calling thread is the main thread.</summary>
    public static bool IsCurrent => Environment.CurrentManagedThreadId == _id;

    /// <summary>
    /// Makes the calling thread the main thread and installs its synchronization context. Must be called before the engine is used.
    /// </summary>
    public static void Claim()
    {
        _id = Environment.CurrentManagedThreadId;
        SynchronizationContext.SetSynchronizationContext(Stage.Current.SyncContext);
    }

    /// <summary>Queues an action for the next frame of the game, on the main thread. Can be called from any thread.</summary>
    /// <remarks>
    /// Actions run in the order in which they were posted, and never inside this call. They wait while the game is paused.
    /// </remarks>
    public static void Post(Action action) => Stage.Game.SyncContext.Post(static state => ((Action)state!)(), action);

    /// <summary>Throws an <see cref="InvalidOperationException"/> if the calling thread is not the main thread.</summary>
    /// <remarks>Waiting for the main thread instead could cause a deadlock.</remarks>
    public static void VerifyAccess(string operation)
    {
        if (!IsCurrent)
        {
            throw new InvalidOperationException($"{operation} can only be called from the main thread.");
        }
    }

    internal static void RunPosted() => Stage.Current.SyncContext.RunQueued();
}
