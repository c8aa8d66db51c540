namespace Vrelworks.Framework.Services.Advertising;

public enum AdType
{
    BannerAd = 0,
    InterstitialAd = 1,
    PrestitialAd = 2,
    RewardedAd = 3,
    CustomContent = 4,
}

public enum BannerPosition
{
    TopCenter = 0,
    Centered = 1,
    BottomCenter = 2,
}

/// <summary>The steps of offering a rewarded ad to the player, as reported to the ad engine.</summary>
[Flags]
public enum RewardedAdNotificationType : uint
{
    DidPrompt = 1,
    DidPromptAccept = 2,
    DidSurface = 4,
    DidSurfaceClick = 8,
    DidNotOfferAd = 16,
}
