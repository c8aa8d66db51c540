namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Advertisements that are loaded before they are shown.</summary>
public interface IAdTypeApiCacheable
{
    bool IsAvailable();

    void Precache();
}

public interface IAdTypeApiBannerAd
{
    void Show();

    void Hide();

    /// <summary>Where the next banner appears.</summary>
    void SetPosition(BannerPosition position);
}

public interface IAdTypeApiInterstitialAd : IAdTypeApiCacheable
{
    void Show(string? surfaceName);
}

public interface IAdTypeApiRewardedAd : IAdTypeApiCacheable
{
    event EventHandler<RewardedAdEventArgs>? OnLoaded;

    event EventHandler<RewardedAdEventArgs>? OnDismissed;

    event EventHandler<RewardedAdFailedToDisplayEventArgs>? OnFailedToDisplay;

    void Show(string? surfaceName);

    /// <summary>Reports how far the player was led toward a video.</summary>
    void Notify(RewardedAdNotificationType flags, string? surfaceName);

    /// <summary>Shows a video whose end is told once: whether it was shown, and how it ended or why it was not.</summary>
    IGuardFailedToDisplay CreateGuardFailedToDisplayZone(Action<bool, RewardedAdEventArgs?, RewardedAdFailedToDisplayEventArgs?> onFinalize);
}

public interface IGuardFailedToDisplay
{
    bool IsAvailable();

    void ShowIfAvailableOrPrecache(string? surfaceName);
}

public class RewardedAdEventArgs(string? surfaceName, bool didReceiveCredit) : EventArgs
{
    public string? SurfaceName => surfaceName;

    /// <summary>Whether the player has watched enough to earn the reward.</summary>
    public bool DidReceiveCredit => didReceiveCredit;
}

public class RewardedAdFailedToDisplayEventArgs(string? surfaceName) : EventArgs
{
    public string? SurfaceName => surfaceName;
}
