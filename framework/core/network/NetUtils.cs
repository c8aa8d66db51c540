using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Network;

/// <summary>Checks the internet connection on request, and stores the latest result.</summary>
public static class NetUtils
{
    private const float PingTimeout = 10;
    private static readonly Logger Logger = Logger.Factory.Create(typeof(NetUtils));
    private static readonly NexoTimeWrapper NexoTimeWrapper = new();

    static NetUtils() => StaticState.OnReset(static () =>
    {
        Initialized = false;
        Connected = false;
        LastCheckTimestamp = 0;
    });

    /// <summary>Whether the internet connection has been checked at least once.</summary>
    public static bool Initialized { get; private set; }

    public static bool Connected { get; private set; }

    /// <summary>The time at which the last check of the internet connection finished, in Unix seconds.</summary>
    public static long LastCheckTimestamp { get; private set; }

    /// <summary>The IP address that is pinged to check the connection.</summary>
    public static string Address { get; set; } = "1.1.1.1";

    public static void CheckConnection(ICoroutineController coroutineController, Action<bool>? statusCallback = null) =>
        coroutineController.Start(PingAddress(statusCallback));

    /// <summary>
    /// Pings the address and passes the result to the callback. The properties of this class are updated after the callback has run.
    /// </summary>
    private static IEnumerator PingAddress(Action<bool>? statusCallback)
    {
        var startTime = NexoTimeWrapper.GetTimeSinceLevelLoad();
        var ping = new PingRequest(Address);
        while (!ping.IsDone && NexoTimeWrapper.GetTimeSinceLevelLoad() - startTime <= PingTimeout)
        {
            yield return Wait.EndOfFrame;
        }

        var isConnected = ping.IsDone;
        Logger.Info($"Client connection status: {(isConnected ? "CONNECTED" : "DISCONNECTED")}!");
        statusCallback?.Invoke(isConnected);
        Initialized = true;
        Connected = isConnected;
        LastCheckTimestamp = DateTimeUtils.GetCurrentEpochSeconds();
    }
}
