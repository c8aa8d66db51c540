using Outside;
using Outside.Phone;

namespace Quenza.Core.Platform;

/// <summary>
/// Asks the phone for its advertising id, once for each request. A phone may never answer, and it answers on a thread of its own.
/// </summary>
internal sealed class AndroidGoogleDataFetcher
{
    private Action<string, bool>? _callback;

    /// <param name="callback">Gets the id and whether the owner limits tracking.</param>
    public static void RequestAdvertisingId(Action<string, bool> callback) =>
        new AndroidGoogleDataFetcher().DoRequestAdvertisingId(callback);

    public void OnAdvertisingIdReceived(string advertisingId, bool isLimitAdTrackingEnabled) =>
        _callback?.Invoke(advertisingId, isLimitAdTrackingEnabled);

    private void DoRequestAdvertisingId(Action<string, bool> callback)
    {
        _callback = callback;
        PlatformServices.Java.GetClass("com.quenza.android.AdvertisingIdFetcher").CreateObject()
            .Call("requestAdvertisingId", new AdvertisingIdPluginCallback(OnAdvertisingIdReceived));
    }
}

/// <summary>What the phone calls when it has the id.</summary>
internal sealed class AdvertisingIdPluginCallback(Action<string, bool>? callback) : JavaProxy("com.quenza.android.AdvertisingIdCallback")
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        if (method != "onResult" || arguments is not [string adid, bool isLimitAdTrackingEnabled])
        {
            return base.Invoke(method, arguments);
        }

        callback?.Invoke(adid, isLimitAdTrackingEnabled);
        return JavaValue.None;
    }
}
