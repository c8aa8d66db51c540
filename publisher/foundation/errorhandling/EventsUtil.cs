/*
 * Calls the subscribers of an event or action one at a time, so that an exception from one is
 * logged and the rest still run. The SafeInvoke overloads differ only in delegate type and
 * arguments. Each hands Invoke a static lambda that makes the actual call, and Invoke holds the
 * shared loop and error handling.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>Raises events safely: if a subscriber throws, the exception is logged and the other subscribers are still called.</summary>
public static class EventsUtil
{
    public static void SafeInvoke<T>(this EventHandler<T>? handler, LoggerBase? log, object? sender, T eventArgs)
        where T : EventArgs =>
        Invoke(handler, log, (sender, eventArgs), static (subscriber, arguments) => subscriber(arguments.sender, arguments.eventArgs));

    public static void SafeInvoke(this EventHandler? handler, LoggerBase? log, object? sender, EventArgs eventArgs) =>
        Invoke(handler, log, (sender, eventArgs), static (subscriber, arguments) => subscriber(arguments.sender, arguments.eventArgs));

    /// <summary>
    /// The 0 only fills the arguments parameter, which the lambda ignores.
    /// </summary>
    public static void SafeInvoke(this Action? action, LoggerBase? log) =>
        Invoke(action, log, 0, static (subscriber, _) => subscriber());

    public static void SafeInvoke<T>(this Action<T>? action, LoggerBase? log, T arg) =>
        Invoke(action, log, arg, static (subscriber, argument) => subscriber(argument));

    private static void Invoke<TDelegate, TArguments>(
        TDelegate? subscribers, LoggerBase? log, TArguments arguments, Action<TDelegate, TArguments> invokeSubscriber)
        where TDelegate : Delegate
    {
        // A null log counts as a failed check, and then no subscriber runs. The log is tested
        // first, so a null one is reported even when nothing is subscribed.
        if (!Preconditions.NotNull(log, "log") || subscribers == null)
        {
            return;
        }

        // Invoking the combined delegate directly would stop at the first subscriber that throws.
        foreach (var subscriber in Delegate.EnumerateInvocationList(subscribers))
        {
            try
            {
                invokeSubscriber(subscriber, arguments);
            }
            catch (Exception e)
            {
                var method = subscriber.Method;
                log!.Error(e, "Encountered exception in event handler: {0}.", $"{method.DeclaringType}.{method.Name}");
            }
        }
    }
}
