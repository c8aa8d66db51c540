/*
 * Connects one in-game ad, identified by slot and surface name, with its counterpart in the
 * plug-in. Requests and events go out through InGameAndroidInterface with the ad's handle. Answers
 * come back as JSON to the static RaiseEventForNativeJsonMessage, which finds the ad by hash code
 * in a shared map and passes the result to the in-game manager of QADEManager. An ad can be found
 * from its construction until ReleaseNativeObject removes it.
 */
using Nexo;
using Quenza.Ads.Engine.Native.QuenzaInGame;
using Quenza.Ads.Engine.QuenzaInGame;

namespace Quenza.Ads;

/// <summary>An in-game ad provided by the plug-in. The in-game module uses it to request an ad and to report events.</summary>
public sealed class NativeQuenzaInGameAd : AdBase
{
    private const string Tag = "NativeQuenzaInGameAd";
    /// <summary>
    /// Shared by all instances, because messages from the plug-in arrive at a static method and
    /// name their ad only by hash code.
    /// </summary>
    private static readonly WeakReferenceMap<NativeQuenzaInGameAd> ExistingInGameAds = new();

    /// <summary>
    /// The base constructor receives the new handle first, since the map entry below uses Handle as
    /// its key.
    /// </summary>
    public NativeQuenzaInGameAd(string? slotName, string? surfaceName)
        : base(slotName, InGameAndroidInterface.Instance.CreateQuenzaInGameAd(slotName, surfaceName))
    {
        SurfaceName = surfaceName;
        ExistingInGameAds.Set(Handle, this);
    }

    public enum NativeMessageType
    {
        QuenzaInGameAdDetailsAvailable = 0,
        QuenzaInGameAdFailed = 1,
    }

    public string? SurfaceName { get; }

    protected override string LeakWarning => $"{Tag}: Dispose() has not been called. {Tag}[{SlotName}, {SurfaceName}] is leaking.";

    public void LoadAd(bool isPrecache)
    {
        LogCall(nameof(LoadAd));
        InGameAndroidInterface.Instance.LoadQuenzaInGameAd(Handle, isPrecache);
    }

    public void LoadNextAvailableAd()
    {
        LogCall(nameof(LoadNextAvailableAd));
        InGameAndroidInterface.Instance.LoadNextAvailableQuenzaInGameAd(Handle);
    }

    /// <summary>
    /// Serializes the details once, so that the log shows exactly the text that the plug-in
    /// receives.
    /// </summary>
    public void ReportEvent(Report report)
    {
        var details = RecordJson.Write(report.EventDetails);
        LogCall(nameof(ReportEvent), $": eventName: {report.EventName} eventDetails: {details}");
        InGameAndroidInterface.Instance.ReportQuenzaInGameAdEvent(Handle, report.EventName, details);
    }

    /// <summary>
    /// The details may be null and are passed on unchanged. If there is no QADEManager or its
    /// in-game manager is unavailable, the result is only logged.
    /// </summary>
    public void OnAdDetailsAvailable(QuenzaInGameAdDetails? qigDetails)
    {
        LogCall(nameof(OnAdDetailsAvailable), $": {qigDetails}");
        QADEManager.Instance?.QuenzaInGameManager?.LoadAd(SlotName, SurfaceName, qigDetails);
    }

    /// <summary>Handles ad details that come from the game engine instead of the plug-in.</summary>
    public void OnAdDetailsAvailableForNexo(QuenzaInGameAdDetails? details) => OnAdDetailsAvailable(details);

    public void OnAdFailed()
    {
        LogCall(nameof(OnAdFailed));
        QADEManager.Instance?.QuenzaInGameManager?.OnLoadAdFailed(SlotName, SurfaceName);
    }

    /// <summary>Simulates that the plug-in has loaded an ad, for tests without the plug-in.</summary>
    public void SimulateLoadAdForNexoEditor() => OnAdDetailsAvailable(new QuenzaInGameAdDetails
    {
        adUnitId = $"{SlotName}-{SurfaceName}-ad-unit-id-1:1-aspect-ratio-no-video-support",
        rotationInterval = 30,
        aspectRatios = [new AspectRatio { width = 1, height = 1 }],
    });

    internal static void RaiseEventForNativeJsonMessage(string text, NativeMessageType type)
    {
        var message = NativeQigAdMessage.CreateFromJson(text);
        if (message == null)
        {
            AdLogger.Warning($"Invalid ad message: {text}");
            return;
        }

        // The hash code in the message must belong to a handle that is still registered. A message
        // that arrives after the ad was released ends here with a warning.
        var ad = ExistingInGameAds.FindByHashCode(message.objectHashCode);
        if (ad == null)
        {
            AdLogger.Warning("RaiseEventForNativeJsonMessage QIG handle not found");
            return;
        }

        // Any type other than QuenzaInGameAdFailed counts as available details, so a new enum
        // value would also take the else branch.
        if (type == NativeMessageType.QuenzaInGameAdFailed)
        {
            ad.OnAdFailed();
        }
        else
        {
            ad.OnAdDetailsAvailable(message.qigAdDetails);
        }
    }

    /// <summary>
    /// Destroys the native ad before removing the map entry, as both steps need Handle. The log
    /// entry names Dispose, not this method.
    /// </summary>
    protected override void ReleaseNativeObject()
    {
        LogCall(nameof(Dispose));
        InGameAndroidInterface.Instance.DestroyQuenzaInGameAd(Handle);
        ExistingInGameAds.Remove(Handle);
    }

    private void LogCall(string method, string details = ".") =>
        AdLogger.Info($"{Tag}: {method} called for Ad[{SlotName}, {SurfaceName}]{details}");
}

/// <summary>A message from the plug-in about an in-game ad.</summary>
public sealed class NativeQigAdMessage
{
    public string? objectHashCode;
    public QuenzaInGameAdDetails? qigAdDetails;

    /// <summary>
    /// Malformed JSON is logged and becomes null, which the caller treats as an invalid message.
    /// Exceptions other than JsonFormatException propagate.
    /// </summary>
    public static NativeQigAdMessage? CreateFromJson(string? text)
    {
        try
        {
            return AdJson.Read<NativeQigAdMessage>(text);
        }
        catch (JsonFormatException e)
        {
            AdLogger.Info($"NativeQigAdMessage: Error parsing JSON. Exception message: {e.Message} for string: {text}");
            return null;
        }
    }

    public override string ToString() => RecordJson.Write(this);
}
