using System.Collections;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Runs actions later: when there is a connection, in the next frame, or after a while.</summary>
public static class ComplianceInvokingUtils
{
    /// <summary>Runs the action at once when there is a connection (true), else once when it comes back.</summary>
    public static bool InvokeOnline(Logger logger, IPlatformLayer platformLayer, Action action, string? purpose = null)
    {
        if (platformLayer.IsInternetReachable())
        {
            action();
            return true;
        }

        AppLifeCycleManager.OnInternetAvailabilityChange += Handle;
        return false;

        void Handle(object? sender, InternetAvailabilityChangeEventArgs args)
        {
            if (args.IsOnline)
            {
                logger.Debug("Internet is reachable now. Invoking the action: " + (string.IsNullOrEmpty(purpose) ? "N/A" : purpose));
                AppLifeCycleManager.OnInternetAvailabilityChange -= Handle;
                action();
            }
        }
    }

    public static void InvokeOnNextFrame(Action action) => SceneAttachment.AttachCoroutine(Wait(null, action));

    /// <param name="inSeconds">Of game time, which can stand still.</param>
    public static void InvokeAfterSomeTime(Action action, float inSeconds) =>
        SceneAttachment.AttachCoroutine(Wait(Nexo.Wait.Seconds(inSeconds), action));

    private static IEnumerator Wait(object? time, Action action)
    {
        yield return time;
        action();
    }
}
