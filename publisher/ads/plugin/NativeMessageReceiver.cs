/*
 * Routes each plug-in message by its method name, either to the static event function of an ad
 * class or to the current runner. The static constructor fills two tables from the names of enum
 * values, and TryHandleMessage searches the ad table before the session table. All receivers share
 * these tables, but each has its own runner, which SetAdsRunner can replace so that one receiver
 * can serve several sessions in turn.
 */
using Nexo;
using SessionMessageType = Quenza.Ads.AdsRunnerBase.NativeMessageType;

namespace Quenza.Ads;

/// <summary>Receives the ad plug-in's messages, and passes each message to its ad or to the session.</summary>
internal sealed class NativeMessageReceiver(AdsRunnerBase? runner) : Component, INativeMessageReceiver
{
    private static readonly Dictionary<string, Action<string>> AdMessageHandlers = new(StringComparer.Ordinal);
    private static readonly Dictionary<string, SessionMessageType> SessionMessageTypes = new(StringComparer.Ordinal);

    private AdsRunnerBase? _adsRunner = runner;

    /// <summary>Maps the names of messages to handlers.</summary>
    /// <remarks>
    /// Most names are built from enum values, so the comment at the end of each line spells out one complete name to make it searchable.
    /// </remarks>
    static NativeMessageReceiver()
    {
        AddHandlers<NativeRewardedAd.NativeMessageType>("OnRewarded", NativeRewardedAd.RaiseEvent); // OnRewardedAdLoaded
        AddHandlers<NativeCredit.NativeMessageType>("On", NativeCredit.RaiseEvent); // OnCreditAvailable
        AddHandlers<FullScreenAdMessageType>(
            "OnInterstitial", NativeInterstitialAd.RaiseEventForNativeJsonMessage); // OnInterstitialAdLoaded
        AddHandlers<FullScreenAdMessageType>("OnPrestitial", NativePrestitialAd.RaiseEventForNativeJsonMessage); // OnPrestitialAdLoaded
        AddHandlers<NativeBannerAd.NativeMessageType>("OnBanner", NativeBannerAd.RaiseEventForNativeJsonMessage); // OnBannerAdLoaded
        AddHandlers<NativeDynamicAdPlacement.NativeMessageType>("On", NativeDynamicAdPlacement.RaiseEvent); // OnDAPIconDisplayed
        // Names are compared ordinally, so a difference in case alone, DAP against Dap, would
        // leave the plug-in's message without a handler.
        RenameMessage("OnDAPIconLoaded", "OnDapIconLoaded");
        AddHandlers<NativeCustomContentLoader.NativeMessageType>("On", NativeCustomContentLoader.RaiseEventForNativeMessage); // OnHandledClick
        RenameMessage("OnContentLoaded", "OnCustomContentLoaded");
        RenameMessage("OnContentFailedToLoad", "OnCustomContentFailedToLoad");
        AddHandlers<NativeQuenzaInGameAd.NativeMessageType>("On", NativeQuenzaInGameAd.RaiseEventForNativeJsonMessage);
        RenameMessage("OnQuenzaInGameAdDetailsAvailable", "OnQIGAdAvailable");
        RenameMessage("OnQuenzaInGameAdFailed", "OnQIGAdFailed");
        foreach (var type in Enum.GetValues<SessionMessageType>())
        {
            SessionMessageTypes.Add("On" + type.ToString(), type); // OnSessionStartSuccess
        }

        // The plug-in never sends these messages.
        AdMessageHandlers.Remove("OnBannerAdFailedToLoad");
        SessionMessageTypes.Remove("OnAuthenticatedTrafficSolutionProcessingComplete");
    }

    public void SetAdsRunner(AdsRunnerBase? runner) => _adsRunner = runner;

    /// <summary>
    /// Returns whether the name is known, not whether the message had an effect: without a runner,
    /// a session message is dropped and the result is still true.
    /// </summary>
    public bool TryHandleMessage(string method, string text)
    {
        if (AdMessageHandlers.TryGetValue(method, out var raiseEvent))
        {
            raiseEvent(text);
            return true;
        }

        if (SessionMessageTypes.TryGetValue(method, out var type))
        {
            _adsRunner?.RaiseEventForNativeMessage(text, type);
            return true;
        }

        return false;
    }

    /// <summary>
    /// Registers one handler for each value of the enum. Add throws on a duplicate name, and
    /// several enums share the prefix On, so a new value in one of them must not repeat a name from
    /// another.
    /// </summary>
    private static void AddHandlers<T>(string prefix, Action<string, T> raiseEvent)
        where T : struct, Enum
    {
        foreach (var type in Enum.GetValues<T>())
        {
            AdMessageHandlers.Add(prefix + type.ToString(), text => raiseEvent(text, type));
        }
    }

    /// <summary>
    /// Moves a handler to the name that the plug-in uses. The derived name must already be
    /// registered, so call this after the matching AddHandlers call.
    /// </summary>
    private static void RenameMessage(string derivedName, string actualName)
    {
        AdMessageHandlers.Remove(derivedName, out var raiseEvent);
        AdMessageHandlers.Add(actualName, raiseEvent!);
    }
}
