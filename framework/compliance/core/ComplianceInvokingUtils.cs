using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Runs actions later: when there is a connection, in the next frame, or after a while.</summary>
public static class ComplianceInvokingUtils
{
    /// <summary>How often somebody who waits for a connection looks for it; what is told of it misses short absences. In seconds.</summary>
    private const float Glance = 1;

    /// <summary>Runs the action at once when there is a connection (true), else once when it comes back.</summary>
    public static bool InvokeOnline(Logger logger, IPlatformLayer platformLayer, Action action, string? purpose = null)
    {
        if (platformLayer.IsInternetReachable())
        {
            action();
            return true;
        }

        var isWaiting = true;
        AppLifeCycleManager.OnInternetAvailabilityChange += Handle;
        SceneAttachment.AttachCoroutine(Look());
        return false;

        void Handle(object? sender, InternetAvailabilityChangeEventArgs args)
        {
            if (args.IsOnline && isWaiting)
            {
                isWaiting = false;
                logger.Debug("Internet is reachable now. Invoking the action: " + (string.IsNullOrEmpty(purpose) ? "N/A" : purpose));
                AppLifeCycleManager.OnInternetAvailabilityChange -= Handle;
                action();
            }
        }

        IEnumerator Look()
        {
            while (isWaiting)
            {
                yield return Wait.RealSeconds(Glance);
                Handle(null, new InternetAvailabilityChangeEventArgs(platformLayer.IsInternetReachable()));
            }
        }
    }

    public static void InvokeOnNextFrame(Action action) => SceneAttachment.AttachCoroutine(WaitAFrameAndInvoke(action));

    /// <param name="inSeconds">Of game time, which can stand still.</param>
    public static void InvokeAfterSomeTime(Action action, float inSeconds) =>
        SceneAttachment.AttachCoroutine(WaitSomeTimeAndInvoke(action, inSeconds));

    /// <summary>Raises an event in the next frame.</summary>
    public static void InvokeLazyEvent(EventHandler? handler, object? sender) =>
        InvokeOnNextFrame(() => handler?.Invoke(sender, EventArgs.Empty));

    public static void InvokeLazyEvent<T>(EventHandler<T>? handler, T data, object? sender) =>
        InvokeOnNextFrame(() => handler?.Invoke(sender, data));

    /// <summary>Empties a list of handlers that somebody has copied from his event, which keeps its own.</summary>
    public static void UnbindAllEvents(EventHandler? handler)
    {
        foreach (var each in Delegate.EnumerateInvocationList(handler))
        {
            handler -= each;
        }
    }

    /// <inheritdoc cref="UnbindAllEvents(EventHandler?)"/>
    public static void UnbindAllEvents<T>(EventHandler<T>? handler)
    {
        foreach (var each in Delegate.EnumerateInvocationList(handler))
        {
            handler -= each;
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
