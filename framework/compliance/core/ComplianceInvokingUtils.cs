using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Runs actions later: when there is an Internet connection, in the next frame or after a delay.</summary>
public static class ComplianceInvokingUtils
{
    /// <summary>
    /// How often to check for an Internet connection, in seconds. The event for connection changes alone would miss short interruptions.
    /// </summary>
    private const float ConnectionCheckInterval = 1;

    /// <summary>
    /// Runs the action immediately if there is an Internet connection, otherwise once the connection has been restored. Returns whether the
    /// action was run immediately.
    /// </summary>
    public static bool InvokeOnline(Logger logger, IPlatformLayer platformLayer, Action action, string? purpose = null)
    {
        if (platformLayer.IsInternetReachable())
        {
            action();
            return true;
        }

        var isWaiting = true;
        AppLifeCycleManager.OnInternetAvailabilityChange += HandleAvailabilityChange;
        SceneAttachment.AttachCoroutine(CheckConnection());
        return false;

        void HandleAvailabilityChange(object? sender, InternetAvailabilityChangeEventArgs args)
        {
            if (args.IsOnline && isWaiting)
            {
                isWaiting = false;
                logger.Debug("Internet is reachable now. Invoking the action: " + (string.IsNullOrEmpty(purpose) ? "N/A" : purpose));
                AppLifeCycleManager.OnInternetAvailabilityChange -= HandleAvailabilityChange;
                action();
            }
        }

        // The event for connection changes misses short interruptions.
        IEnumerator CheckConnection()
        {
            while (isWaiting)
            {
                yield return Wait.RealSeconds(ConnectionCheckInterval);
                HandleAvailabilityChange(null, new InternetAvailabilityChangeEventArgs(platformLayer.IsInternetReachable()));
            }
        }
    }

    public static void InvokeOnNextFrame(Action action) => SceneAttachment.AttachCoroutine(WaitAFrameAndInvoke(action));

    /// <param name="inSeconds">The delay in game time, which can be paused.</param>
    public static void InvokeAfterSomeTime(Action action, float inSeconds) =>
        SceneAttachment.AttachCoroutine(WaitSomeTimeAndInvoke(action, inSeconds));

    /// <summary>Raises an event in the next frame.</summary>
    public static void InvokeLazyEvent(EventHandler? handler, object? sender) =>
        InvokeOnNextFrame(() => handler?.Invoke(sender, EventArgs.Empty));

    public static void InvokeLazyEvent<T>(EventHandler<T>? handler, T data, object? sender) =>
        InvokeOnNextFrame(() => handler?.Invoke(sender, data));

    /// <summary>Has no effect. The method receives a copy of the delegate, so the event keeps its handlers.</summary>
    public static void UnbindAllEvents(EventHandler? handler)
    {
        foreach (var eventHandler in Delegate.EnumerateInvocationList(handler))
        {
            handler -= eventHandler;
        }
    }

    /// <inheritdoc cref="UnbindAllEvents(EventHandler?)"/>
    public static void UnbindAllEvents<T>(EventHandler<T>? handler)
    {
        foreach (var eventHandler in Delegate.EnumerateInvocationList(handler))
        {
            handler -= eventHandler;
        }
    }

    public static IEnumerator WaitAFrameAndInvoke(Action callback)
    {
        yield return null;
        callback();
    }

    public static IEnumerator WaitSomeTimeAndInvoke(Action callback, float inSeconds)
    {
        yield return Wait.Seconds(inSeconds);
        callback();
    }
}
