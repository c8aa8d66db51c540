using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>The game's way to advertisements of every kind.</summary>
public interface IAdvertising
{
    /// <summary>Raised once, with whether there will be advertisements.</summary>
    event EventHandler<SdkInitializedEventArgs>? OnSdkInitialized;

    event EventHandler<TrackCallEventArgs>? OnTrackCall;

    event EventHandler<TrackImpressionEventArgs>? OnTrackImpression;

    IAdTypeApiBannerAd? BannerAd { get; }

    IAdTypeApiInterstitialAd? InterstitialAd { get; }

    IAdTypeApiPrestitialAd? PrestitialAd { get; }

    IAdTypeApiRewardedAd? RewardedAd { get; }

    ICustomContentApi? CustomContent { get; }

    ITargetingApi Targeting { get; }

    /// <summary>Whether there are advertisements now. A start that was given up may still succeed.</summary>
    bool IsInitialized { get; }

    /// <summary>Whether <see cref="OnSdkInitialized"/> has been raised.</summary>
    bool HasReported { get; }

    bool IsDisabled { get; }

    AdSlotPickBehavior PickBehavior { get; }

    bool IsTablet { get; }

    /// <summary>Whether this is a build for testers, which uses the test slots.</summary>
    bool IsAdhoc { get; }

    /// <summary>Takes everything away and refuses all calls until <see cref="Enable"/>.</summary>
    void Disable();

    void Enable();

    /// <summary>Runs the action with whether there are advertisements: at once when that is known, else as soon as it is.</summary>
    IGuardInitialization CreateGuardInitializationZone(Action<bool>? onContinue);
}

public interface IAdvertisingService : IService, IAdvertising;
