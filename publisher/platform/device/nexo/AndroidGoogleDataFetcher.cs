using Outside;
using Outside.Phone;

namespace Quenza.Core.Platform;

/// <summary>Requests the phone's advertising ID. Each instance handles one request.</summary>
/// <remarks>The phone responds on its own thread, or not at all.</remarks>
internal sealed class AndroidGoogleDataFetcher
{
    private Action<string, bool>? _callback;

    /// <param name="callback">Receives the ID, and whether the owner limits ad tracking.</param>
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

/// <summary>Receives the advertising ID from the phone.</summary>
internal sealed class AdvertisingIdPluginCallback(Action<string, bool>? callback) : JavaProxy("com.quenza.android.AdvertisingIdCallback")
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        if (method != "onResult" || arguments is not [string advertisingId, bool isLimitAdTrackingEnabled])
        {
            return base.Invoke(method, arguments);
        }

        callback?.Invoke(advertisingId, isLimitAdTrackingEnabled);
        return JavaValue.None;
    }
}
