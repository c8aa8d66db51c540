/*
 * Forwards in-game ad operations to the plug-in by passing method names as strings to
 * NativeInterface. CreateQuenzaInGameAd yields the handle that the other calls take, so it comes
 * first and DestroyQuenzaInGameAd last. Callers share the one Instance. The strings must match the
 * plug-in's own method names, because the C# compiler cannot check them.
 */
namespace Quenza.Ads.Engine.Native.QuenzaInGame;

/// <summary>The plug-in's functions for in-game ads.</summary>
public interface IInGameNativeInterface
{
    NativeHandle CreateQuenzaInGameAd(string? slotName, string? surfaceName);

    void LoadQuenzaInGameAd(NativeHandle ad, bool isPrecache);

    void LoadNextAvailableQuenzaInGameAd(NativeHandle ad);

    void ReportQuenzaInGameAdEvent(NativeHandle ad, string eventName, string eventDetails);

    void DestroyQuenzaInGameAd(NativeHandle ad);
}

public sealed class InGameAndroidInterface : IInGameNativeInterface
{
    public static IInGameNativeInterface Instance { get; } = new InGameAndroidInterface();

    /// <summary>
    /// If either name is null, the plug-in is not called and the caller gets the default handle.
    /// </summary>
    public NativeHandle CreateQuenzaInGameAd(string? slotName, string? surfaceName) =>
        slotName == null || surfaceName == null ? default : NativeInterface.Create("createQuenzaInGameAd", slotName, surfaceName);

    public void LoadQuenzaInGameAd(NativeHandle ad, bool isPrecache)
    {
        var nativeObject = ad.NativeObject;
        // Without a native object the request is dropped silently, with no log entry or exception.
        if (nativeObject != null)
        {
            NativeInterface.CallStatic("loadQuenzaInGameAd", nativeObject, isPrecache);
        }
    }

    public void LoadNextAvailableQuenzaInGameAd(NativeHandle ad) => NativeInterface.CallWithAd(ad, "loadNextAvailableQuenzaInGameAd");

    public void ReportQuenzaInGameAdEvent(NativeHandle ad, string eventName, string eventDetails)
    {
        var nativeObject = ad.NativeObject;
        if (nativeObject != null)
        {
            NativeInterface.CallStatic("reportQuenzaInGameAdEvent", nativeObject, eventName, eventDetails);
        }
    }

    public void DestroyQuenzaInGameAd(NativeHandle ad) => NativeInterface.CallWithAd(ad, "destroyQuenzaInGameAd");
}
