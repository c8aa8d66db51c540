using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>Runs callbacks and logs their exceptions, so that a failing callback cannot stop a dispatcher or timer.</summary>
internal static class SafeAction
{
    /// <summary>Runs an action. If the action throws, the exception is logged under the name of <typeparamref name="TLog"/>.</summary>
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

/// <summary>
/// An action in a dispatcher's queue, and a callback that is called if the dispatcher is disposed before the action runs.
/// </summary>
internal readonly record struct QueuedAction(Action Run, Action? OnDropped);
