using Nexo;
using Outside;
using Outside.Phone;

namespace Quenza.Ads;

/// <summary>
/// The ad engine's only way to the ad plug-in, one operation for each of its calls. Until <see cref="Initialize"/> has found the plug-in,
/// its static calls do nothing. Main thread only.
/// </summary>
public static partial class NativeInterface
{
    private const string Tag = "NativeInterface";
    private const string ReceiverName = "QuenzaMobileAdsObject";
    private const string EntryClassName = "com.quenza.sdk.mobileads.nexo.NexoHelper";

    private static JavaClass? _entry;
    private static NativeMessageReceiver? _receiver;

    static NativeInterface() => ProcessState.OnReset(static () => (_entry, _receiver) = (null, null));

    private static JavaObject Activity => PlatformServices.Java.Bind("com.nexo.player.NexoPlayer").GetStatic<JavaObject>("currentActivity")!;

    public static void Initialize() => _entry = PlatformServices.Java.Bind(EntryClassName);

    /// <summary>Lets the plug-in's messages reach a runner. There is one receiver in a process.</summary>
    public static void CreateNativeMessageReceiver(AdsRunnerBase adsRunner)
    {
        if (_receiver.Exists())
        {
            _receiver.SetAdsRunner(adsRunner);
            return;
        }

        var container = SceneObject.Create(ReceiverName);
        container.KeepAcrossScenes();
        _receiver = container.Add(new NativeMessageReceiver(adsRunner));
    }

    internal static void CallStatic(string method, params ReadOnlySpan<object?> arguments)
    {
        try
        {
            _entry?.CallStatic(method, arguments);
        }
        catch (JavaException e)
        {
            AdLogger.Warning($"{Tag} Error occurred in CallStatic: {e}");
        }
    }

    /// <summary>A call about an ad that the plug-in has; without one there is nothing to say.</summary>
    internal static void CallAbout(NativeHandle ad, string method)
    {
        if (ad.NativeObject is { } nativeObject)
        {
            CallStatic(method, nativeObject);
        }
    }

    internal static NativeHandle Create(string method, params ReadOnlySpan<object?> arguments) => new(CallStatic<JavaObject>(method, arguments));

    private static T? CallStatic<T>(string method, params ReadOnlySpan<object?> arguments)
    {
        try
        {
            return _entry == null ? default : _entry.CallStatic<T>(method, arguments);
        }
        catch (JavaException e)
        {
            AdLogger.Warning($"{Tag} Error occurred in CallStatic: {e}");
            return default;
        }
    }

    private static T? AskAbout<T>(NativeHandle ad, string method) => ad.NativeObject is { } nativeObject ? CallStatic<T>(method, nativeObject) : default;
}

/// <summary>The question for tracking exists on other phones only.</summary>
public static class NativeInterfaceHelper
{
    public static bool CanRequestTrackingAuthorization() => false;

    public static void RequestTrackingAuthorization()
    {
    }

    public static ulong TrackingAuthorizationStatus() => 0;
}
