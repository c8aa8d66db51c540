using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Provides access to all kinds of advertisements.</summary>
public interface IAdvertising
{
    /// <summary>Raised once, when the ad engine has started or has failed to start in time.</summary>
    event EventHandler<SdkInitializedEventArgs>? OnSdkInitialized;

    event EventHandler<TrackCallEventArgs>? OnTrackCall;

    event EventHandler<TrackImpressionEventArgs>? OnTrackImpression;

    IAdTypeApiBannerAd? BannerAd { get; }

    IAdTypeApiInterstitialAd? InterstitialAd { get; }

    IAdTypeApiPrestitialAd? PrestitialAd { get; }

    IAdTypeApiRewardedAd? RewardedAd { get; }

    ICustomContentApi? CustomContent { get; }

    ITargetingApi Targeting { get; }

    /// <summary>Whether advertisements are available. Can still become true after a failed start has been reported.</summary>
    bool IsInitialized { get; }

    /// <summary>Whether <see cref="OnSdkInitialized"/> has been raised.</summary>
    bool HasReportedInitialization { get; }

    bool IsDisabled { get; }

    AdSlotPickBehavior PickBehavior { get; }

    bool IsTablet { get; }

    /// <summary>Whether this is a test build, which uses the test slots.</summary>
    bool IsAdhoc { get; }

    /// <summary>
    /// Destroys advertisements and ignores all calls until <see cref="Enable"/> is called. Advertisements that the game draws itself are
    /// not affected.
    /// </summary>
    void Disable();

    void Enable();

    /// <summary>
    /// Creates an object that runs the callback when the ad engine has started or failed to start, or immediately if it already has.
    /// </summary>
    /// <param name="onContinue">Receives true if advertisements are available.</param>
    IGuardInitialization CreateGuardInitializationZone(Action<bool>? onContinue);
}

public interface IAdvertisingService : IService, IAdvertising;
