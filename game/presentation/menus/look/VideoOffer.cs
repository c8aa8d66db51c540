using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>Offers a reward for watching a video while a menu is open. The offer appears as soon as a video is available.</summary>
/// <param name="surface">Returns where the offer is made, for reports.</param>
/// <param name="show">Shows the offer, or returns false if the reward would be useless now.</param>
internal sealed class VideoOffer(Func<RewardedSurfaces> surface, Func<bool> show)
{
    private static AdManager Ads => GameServices.GetAdManager();

    public void Open()
    {
        Renew();
        Ads.OnVideoLoaded += Offer;
    }

    /// <summary>Shows the offer if a video is available. Call this method when the reward may have become useful.</summary>
    public void Renew()
    {
        if (Ads.CanShowRewardedVideo())
        {
            Offer();
        }
    }

    public void Close() => Ads.OnVideoLoaded -= Offer;

    /// <summary>Plays the video.</summary>
    /// <param name="reward">Called if the player has watched the whole video.</param>
    public void Watch(Action reward)
    {
        var place = surface();
        Ads.NotifyRewardedAd(RewardedAdNotificationType.DidPromptAccept | RewardedAdNotificationType.DidSurfaceClick, place);
        Ads.ShowRewardedVideo(reward, place);
    }

    private void Offer()
    {
        if (show())
        {
            Ads.NotifyRewardedAd(RewardedAdNotificationType.DidPrompt | RewardedAdNotificationType.DidSurface, surface());
        }
    }
}
