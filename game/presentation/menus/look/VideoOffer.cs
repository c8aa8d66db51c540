using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>Offers something for watching a video, while a menu is open and as soon as there is a video.</summary>
/// <param name="surface">Where the offer is made, for the reports.</param>
/// <param name="show">Shows the offer; false when it is of no use now.</param>
internal sealed class VideoOffer(Func<RewardedSurfaces> surface, Func<bool> show)
{
    private static AdManager Ads => GameServices.GetAdManager();

    public void Open()
    {
        Renew();
        Ads.OnVideoLoaded += Offer;
    }

    /// <summary>Makes the offer when it may have become of use.</summary>
    public void Renew()
    {
        if (Ads.CanShowRewardedVideo())
        {
            Offer();
        }
    }

    public void Close() => Ads.OnVideoLoaded -= Offer;

    /// <summary>Plays the video.</summary>
    /// <param name="reward">Runs when it was watched to its end.</param>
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
