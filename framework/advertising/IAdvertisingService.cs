using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>The game's way to advertisements of every kind.</summary>
public interface IAdvertising
{
    /// <summary>Raised once with whether the service could start.</summary>
    event EventHandler<SdkInitializedEventArgs>? OnSdkInitialized;

    bool IsInitialized { get; }

    IAdTypeApiBannerAd BannerAd { get; }

    IAdTypeApiInterstitialAd InterstitialAd { get; }

    IAdTypeApiRewardedAd RewardedAd { get; }

    /// <summary>Runs the action with whether the service has started: at once when that is known, else as soon as it is.</summary>
    IGuardInitialization CreateGuardInitializationZone(Action<bool>? onContinue);
}

public interface IAdvertisingService : IService, IAdvertising;

public interface IGuardInitialization
{
    bool IsInitialized { get; }
}

public class SdkInitializedEventArgs(bool success) : EventArgs
{
    public bool Success => success;
}
