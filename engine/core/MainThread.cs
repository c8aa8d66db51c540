namespace Nexo;

/// <summary>The one thread on which the game runs, and the way for others to hand work over to it.</summary>
public static class MainThread
{
    private static int _id;

    /// <summary>Whether the caller is on the main thread. May be asked from any thread.</summary>
    public static bool IsCurrent => Environment.CurrentManagedThreadId == _id;

    /// <summary>Makes the calling thread the main thread and installs its synchronization context; hosts call it first of all.</summary>
    public static void Claim()
    {
        _id = Environment.CurrentManagedThreadId;
        SynchronizationContext.SetSynchronizationContext(Stage.Current.Posted);
    }

    /// <summary>
    /// Has the game run an action on the main thread at its next turn, in the order of posting, never inside this call. While the game
    /// is paused, the action waits. Any thread.
    /// </summary>
    public static void Post(Action action) => Stage.Game.Posted.Post(static state => ((Action)state!)(), action);

    /// <summary>Throws when the caller is on another thread; a blocking hand-over could wait for itself.</summary>
    public static void Demand(string operation)
    {
        if (!IsCurrent)
        {
            throw new InvalidOperationException($"{operation} can only be called from the main thread.");
        }
    }

    internal static void RunPosted() => Stage.Current.Posted.Run();
}
