using Nexo;
using Runner = Quenza.Ads.AdsRunnerBase.NativeMessageType;

namespace Quenza.Ads;

/// <summary>Receives the plug-in's messages, and passes each to its ad or to the session.</summary>
internal sealed class NativeMessageReceiver(AdsRunnerBase? runner) : Component, INativeReceiver
{
    private static readonly Dictionary<string, Action<string>> AboutAds = new(StringComparer.Ordinal);
    private static readonly Dictionary<string, Runner> AboutSession = new(StringComparer.Ordinal);

    private AdsRunnerBase? _adsRunner = runner;

    /// <summary>
    /// Maps message names to handlers. Most names are derived from enum values, so each line ends with one complete name for text searches.
    /// </summary>
    static NativeMessageReceiver()
    {
        Route<NativeRewardedAd.NativeMessageType>("OnRewarded", NativeRewardedAd.RaiseEvent); // OnRewardedAdLoaded
        Route<NativeCredit.NativeMessageType>("On", NativeCredit.RaiseEvent); // OnCreditAvailable
        Route<FullScreenMessageType>("OnInterstitial", NativeInterstitialAd.RaiseEventForNativeJsonMessage); // OnInterstitialAdLoaded
        Route<FullScreenMessageType>("OnPrestitial", NativePrestitialAd.RaiseEventForNativeJsonMessage); // OnPrestitialAdLoaded
        Route<NativeBannerAd.NativeMessageType>("OnBanner", NativeBannerAd.RaiseEventForNativeJsonMessage); // OnBannerAdLoaded
        Route<NativeDynamicAdPlacement.NativeMessageType>("On", NativeDynamicAdPlacement.RaiseEvent); // OnDAPIconDisplayed
        Rename("OnDAPIconLoaded", "OnDapIconLoaded");
        Route<NativeCustomContentLoader.NativeMessageType>("On", NativeCustomContentLoader.RaiseEventForNativeMessage); // OnHandledClick
        Rename("OnContentLoaded", "OnCustomContentLoaded");
        Rename("OnContentFailedToLoad", "OnCustomContentFailedToLoad");
        Route<NativeQuenzaInGameAd.NativeMessageType>("On", NativeQuenzaInGameAd.RaiseEventForNativeJsonMessage);
        Rename("OnQuenzaInGameAdDetailsAvailable", "OnQIGAdAvailable");
        Rename("OnQuenzaInGameAdFailed", "OnQIGAdFailed");
        foreach (var type in Enum.GetValues<Runner>())
        {
            AboutSession.Add("On" + type.ToString(), type); // OnSessionStartSuccess
        }

        // The plug-in never sends these messages.
        AboutAds.Remove("OnBannerAdFailedToLoad");
        AboutSession.Remove("OnAuthenticatedTrafficSolutionProcessingComplete");
    }

    public void SetAdsRunner(AdsRunnerBase? runner) => _adsRunner = runner;

    public bool Receive(string method, string text)
    {
        if (AboutAds.TryGetValue(method, out var raiseEvent))
        {
            raiseEvent(text);
            return true;
        }

        if (AboutSession.TryGetValue(method, out var type))
        {
            _adsRunner?.RaiseEventForNativeMessage(text, type);
            return true;
        }

        return false;
    }

    private static void Route<T>(string prefix, Action<string, T> raiseEvent)
        where T : struct, Enum
    {
        foreach (var type in Enum.GetValues<T>())
        {
            AboutAds.Add(prefix + type.ToString(), text => raiseEvent(text, type));
        }
    }

    private static void Rename(string derivedName, string actualName)
    {
        AboutAds.Remove(derivedName, out var raiseEvent);
        AboutAds.Add(actualName, raiseEvent!);
    }
}
