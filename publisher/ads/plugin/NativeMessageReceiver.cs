using System.Diagnostics.CodeAnalysis;
using Nexo;
using Rewarded = Quenza.Ads.NativeRewardedAd.NativeMessageType;
using Runner = Quenza.Ads.AdsRunnerBase.NativeMessageType;

namespace Quenza.Ads;

/// <summary>Takes what the plug-in says and hands each message to those whom it is about.</summary>
internal sealed class NativeMessageReceiver(AdsRunnerBase? runner) : Component, INativeReceiver
{
    private AdsRunnerBase? _adsRunner = runner;

    public void SetAdsRunner(AdsRunnerBase? runner) => _adsRunner = runner;

    /// <summary>The messages are named after their types: "OnRewardedAdLoaded".</summary>
    public bool Receive(string method, string text)
    {
        if (Is<Runner>(method, "On", out var about) && about != Runner.AuthenticatedTrafficSolutionProcessingComplete)
        {
            _adsRunner?.RaiseEventForNativeMessage(text, about.Value);
        }
        else if (Is<Rewarded>(method, "OnRewarded", out var rewarded))
        {
            NativeRewardedAd.RaiseEvent(text, rewarded.Value);
        }
        else if (Is<NativeCredit.NativeMessageType>(method, "On", out var credit))
        {
            NativeCredit.RaiseEvent(text, credit.Value);
        }
        else if (Is<FullScreenMessageType>(method, "OnInterstitial", out var interstitial))
        {
            NativeInterstitialAd.RaiseEventForNativeJsonMessage(text, interstitial.Value);
        }
        else if (Is<FullScreenMessageType>(method, "OnPrestitial", out var prestitial))
        {
            NativePrestitialAd.RaiseEventForNativeJsonMessage(text, prestitial.Value);
        }
        else if (Is<NativeBannerAd.NativeMessageType>(method, "OnBanner", out var banner) && banner != NativeBannerAd.NativeMessageType.AdFailedToLoad)
        {
            NativeBannerAd.RaiseEventForNativeJsonMessage(text, banner.Value);
        }
        else
        {
            return false;
        }

        return true;
    }

    private static bool Is<T>(string method, string beginning, [NotNullWhen(true)] out T? type)
        where T : struct, Enum
    {
        type = method.StartsWith(beginning, StringComparison.Ordinal) && Enum.TryParse<T>(method.AsSpan(beginning.Length), out var found) ? found : null;
        return type != null;
    }
}
