using Nexo;
using Outside;
using Outside.Phone;

namespace Quenza.Ads;

/// <summary>
/// Calls the ad plug-in's functions. Static calls do nothing until <see cref="Initialize"/> has found the plug-in. Must be called on
/// the main thread.
/// </summary>
public static partial class NativeInterface
{
    private const string Tag = "NativeInterface";
    private const string ReceiverName = "QuenzaMobileAdsObject";
    private const string HelperClassName = "com.quenza.sdk.mobileads.nexo.NexoHelper";

    private static JavaClass? _helperClass;
    private static NativeMessageReceiver? _receiver;

    static NativeInterface() => StaticState.OnReset(static () =>
    {
        _helperClass = null;
        _receiver = null;
    });

    private static JavaObject Activity => PlatformServices.Java.GetClass("com.nexo.player.NexoPlayer").GetStatic<JavaObject>("currentActivity")!;

    public static void Initialize() => _helperClass = PlatformServices.Java.GetClass(HelperClassName);

    /// <summary>Passes the ad plug-in's messages to the given runner. The first call creates the scene object that receives them.</summary>
    public static void CreateNativeMessageReceiver(AdsRunnerBase adsRunner)
    {
        if (_receiver.Exists())
        {
            _receiver.SetAdsRunner(adsRunner);
            return;
        }

        var receiverObject = SceneObject.Create(ReceiverName);
        receiverObject.KeepAcrossScenes();
        _receiver = receiverObject.Add(new NativeMessageReceiver(adsRunner));
    }

    internal static void CallStatic(string method, params ReadOnlySpan<object?> arguments)
    {
        try
        {
            _helperClass?.CallStatic(method, arguments);
        }
        catch (JavaException e)
        {
            AdLogger.Warning($"{Tag} Error occurred in CallStatic: {e}");
        }
    }

    /// <summary>Calls a plug-in function whose only argument is an ad. Does nothing if the handle does not refer to an object.</summary>
    internal static void CallWithAd(NativeHandle ad, string method)
    {
        var nativeObject = ad.NativeObject;
        if (nativeObject != null)
        {
            CallStatic(method, nativeObject);
        }
    }

    internal static NativeHandle Create(string method, params ReadOnlySpan<object?> arguments) =>
        new(CallStatic<JavaObject>(method, arguments));

    private static T? CallStatic<T>(string method, params ReadOnlySpan<object?> arguments)
    {
        try
        {
            return _helperClass == null ? default : _helperClass.CallStatic<T>(method, arguments);
        }
        catch (JavaException e)
        {
            AdLogger.Warning($"{Tag} Error occurred in CallStatic: {e}");
            return default;
        }
    }

    private static T? GetForAd<T>(NativeHandle ad, string method) =>
        ad.NativeObject is { } nativeObject ? CallStatic<T>(method, nativeObject) : default;
}

/// <summary>Requests permission to track the player. Does nothing on this platform, which does not have such a permission.</summary>
public static class NativeInterfaceHelper
{
    public static bool CanRequestTrackingAuthorization() => false;

    public static void RequestTrackingAuthorization()
    {
    }

    public static ulong TrackingAuthorizationStatus() => 0;
}
