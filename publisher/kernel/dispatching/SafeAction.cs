using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>Runs callbacks of others, whose exceptions must not reach the dispatcher or timer that runs them.</summary>
internal static class SafeAction
{
    /// <summary>Runs an action and logs its exception under the category <typeparamref name="TLog"/>.</summary>
    public static void Run<TLog>(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            Log<TLog>.Error(e, "Exception thrown during execution");
        }
    }
}

/// <summary>An action in the queue of a dispatcher, and what is called when the queue ends before it.</summary>
internal readonly record struct QueuedAction(Action Run, Action? Lost);
