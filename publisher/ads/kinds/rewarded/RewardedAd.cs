namespace Quenza.Ads;

/// <summary>An ad that rewards the player for watching.</summary>
public interface RewardedAd : IDisposable
{
    event EventHandler<RewardedAdEventArgs>? AdLoaded;

    event EventHandler<RewardedAdEventArgs>? AdFailedToLoad;

    event EventHandler<RewardedAdEventArgs>? AdDisplayed;

    event EventHandler<RewardedAdEventArgs>? AdClicked;

    event EventHandler<RewardedAdEventArgs>? AdFailedToDisplay;

    event EventHandler<RewardedAdEventArgs>? AdFailedMemoryThreshold;

    /// <summary>Raised when the ad has been closed. The arguments specify whether the reward was earned.</summary>
    event EventHandler<RewardedAdEventArgs>? AdDismissedWithResult;

    /// <summary>Whether an ad is loaded and can be shown now.</summary>
    bool Available { get; }

    BrandedHudIcon? BrandedHudIcon { get; }

    string? OfferImageUrl { get; }

    string? SlotName { get; }

    void Precache();

    /// <param name="surfaceName">The place in the game where the ad is shown.</param>
    void Show(string? surfaceName);

    /// <summary>Reports that the player was asked whether they want to watch the ad.</summary>
    void DidPrompt(string? surfaceName = null);

    void DidPromptAccept(string? surfaceName = null);

    /// <summary>Reports that the offer to watch the ad is visible.</summary>
    void DidSurface(string? surfaceName = null);

    void DidSurfaceClick(string? surfaceName = null);

    void DidNotOfferAd();
}

public class RewardedAdEventArgs : AdEventArgs
{
    public RewardedAdEventArgs(string? surfaceName, string? stage)
        : base(surfaceName, stage)
    {
    }

    public RewardedAdEventArgs(string? surfaceName, bool didReceiveCredit, string? impressionId)
        : base(surfaceName)
    {
        DidReceiveCredit = didReceiveCredit;
        ImpressionId = impressionId;
    }

    public RewardedAdEventArgs(
        string? surfaceName,
        string? impressionId,
        bool? didReceiveCredit = null,
        LoadedAdDetails? loadedAdDetails = null,
        string? stage = null,
        AdLifeCycleCallbackDetails? adLifeCycleCallbackDetails = null)
        : base(surfaceName, stage)
    {
        ImpressionId = impressionId;
        DidReceiveCredit = didReceiveCredit ?? false;
        LoadedAdDetails = loadedAdDetails;
        AdLifeCycleCallbackDetails = adLifeCycleCallbackDetails;
    }

    /// <summary>Whether the player has earned the reward. Only set when the ad is dismissed.</summary>
    public bool DidReceiveCredit { get; set; }

    public string? ImpressionId { get; set; }

    public AdLifeCycleCallbackDetails? AdLifeCycleCallbackDetails { get; set; }
}

/// <summary>The image and text used to offer an ad to the player.</summary>
public class BrandedHudIcon
{
    public string? url;
    public string? title;
    public string? subtext;
    public float height;
    public float width;
}
