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

/// <summary>The stages of a rewarded ad offer, as reported to the ad engine.</summary>
[Flags]
public enum RewardedAdNotificationType : uint
{
    /// <summary>The player was asked whether they want to watch an ad.</summary>
    DidPrompt = 1,

    /// <summary>The player has agreed to watch an ad.</summary>
    DidPromptAccept = 2,

    /// <summary>The offer to watch an ad has become visible.</summary>
    DidSurface = 4,

    /// <summary>The player has clicked the offer to watch an ad.</summary>
    DidSurfaceClick = 8,

    /// <summary>The game has not offered an ad.</summary>
    DidNotOfferAd = 16,
}
