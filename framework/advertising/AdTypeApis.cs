/*
 * Passes the game's calls for banners, interstitials and rewarded ads to an ad network. Every call
 * looks up the first slot that the settings declare for its kind; without one, IsAvailable is
 * false and the other calls on the network are skipped silently. Precache loads a slot and reports
 * to OnAnswer, which only the rewarded kind overrides, to raise OnLoaded. Its Show later ends in
 * either OnDismissed or OnFailedToDisplay.
 */
using Outside.Advertising;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>What all kinds of advertisements share: the slot that is sold for them.</summary>
public abstract class AdTypeApiAbstract(IAdNetwork network, AdType type)
{
    protected IAdNetwork Network => network;

    /// <summary>The name of the slot; none where the settings declare none.</summary>
    protected string? Slot => AdsContext.SlotsOf(type) is [var first, ..] ? first.Name : null;

    public bool IsAvailable() => Slot is { } slot && network.IsLoaded(slot);

    public void Precache()
    {
        if (Slot is { } slot)
        {
            network.Load(slot, OnAnswer);
        }
    }

    /// <summary>
    /// Does nothing by default, so a failed or finished load goes unreported unless a kind
    /// overrides this.
    /// </summary>
    protected virtual void OnAnswer(bool isLoaded)
    {
    }
}

public class AdTypeApiBannerAd(IAdNetwork network) : AdTypeApiAbstract(network, AdType.BannerAd), IAdTypeApiBannerAd
{
    private float _height = 1;

    /// <summary>
    /// Only stores the height, which the next Show hands to the network. The scale runs from 1 at
    /// the top to 0 at the bottom, and 0 is also used for undefined values.
    /// </summary>
    public void SetPosition(BannerPosition position) => _height = position switch
    {
        BannerPosition.TopCenter => 1,
        BannerPosition.Centered => 0.5f,
        _ => 0,
    };

    public void Show()
    {
        if (Slot is { } slot)
        {
            Network.ShowBanner(slot, _height);
        }
    }

    public void Hide()
    {
        if (Slot is { } slot)
        {
            Network.HideBanner(slot);
        }
    }
}

public class AdTypeApiInterstitialAd(IAdNetwork network) : AdTypeApiAbstract(network, AdType.InterstitialAd), IAdTypeApiInterstitialAd
{
    public void Show(string? surfaceName)
    {
        if (Slot is { } slot)
        {
            // How the ad ended is ignored, and the surface name is not passed on.
            Network.Show(slot, static _ => { });
        }
    }
}

public class AdTypeApiRewardedAd(IAdNetwork network) : AdTypeApiAbstract(network, AdType.RewardedAd), IAdTypeApiRewardedAd
{
    public event EventHandler<RewardedAdEventArgs>? OnLoaded;

    public event EventHandler<RewardedAdEventArgs>? OnDismissed;

    public event EventHandler<RewardedAdFailedToDisplayEventArgs>? OnFailedToDisplay;

    public void Show(string? surfaceName)
    {
        if (Slot is { } slot)
        {
            // The network reports only how the ad ended, so the lambda keeps the surface name for
            // the event.
            Network.Show(slot, end => Finish(end, surfaceName));
        }
    }

    /// <summary>No network of this platform asks how its videos were offered.</summary>
    public void Notify(RewardedAdNotificationType flags, string? surfaceName)
    {
    }

    public IGuardFailedToDisplay CreateGuardFailedToDisplayZone(
        Action<bool, RewardedAdEventArgs?, RewardedAdFailedToDisplayEventArgs?> onFinalize) => new GuardFailedToDisplayRewardedAd(this, onFinalize);

    protected override void OnAnswer(bool isLoaded)
    {
        if (isLoaded)
        {
            // A load belongs to no surface and nothing has been watched yet, hence null and false.
            OnLoaded?.Invoke(this, new RewardedAdEventArgs(null, false));
        }
    }

    /// <summary>
    /// Raises exactly one event: NotShown leads to OnFailedToDisplay, Watched to OnDismissed with
    /// true, and any other end to OnDismissed with false.
    /// </summary>
    private void Finish(AdEnd end, string? surfaceName)
    {
        if (end == AdEnd.NotShown)
        {
            OnFailedToDisplay?.Invoke(this, new RewardedAdFailedToDisplayEventArgs(surfaceName));
        }
        else
        {
            OnDismissed?.Invoke(this, new RewardedAdEventArgs(surfaceName, end == AdEnd.Watched));
        }
    }
}
