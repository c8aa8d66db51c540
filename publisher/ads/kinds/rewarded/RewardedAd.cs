namespace Quenza.Ads;

/// <summary>An ad that the player watches for a reward.</summary>
public interface RewardedAd : IDisposable
{
    event EventHandler<RewardedAdEventArgs>? AdLoaded;

    event EventHandler<RewardedAdEventArgs>? AdFailedToLoad;

    event EventHandler<RewardedAdEventArgs>? AdDisplayed;

    event EventHandler<RewardedAdEventArgs>? AdClicked;

    event EventHandler<RewardedAdEventArgs>? AdFailedToDisplay;

    event EventHandler<RewardedAdEventArgs>? AdFailedMemoryThreshold;

    /// <summary>The end, with whether the reward was earned.</summary>
    event EventHandler<RewardedAdEventArgs>? AdDismissedWithResult;

    /// <summary>Whether it is loaded and can be shown now.</summary>
    bool Available { get; }

    BrandedHudIcon? BrandedHudIcon { get; }

    string? OfferImageUrl { get; }

    string? SlotName { get; }

    void Precache();

    /// <param name="surfaceName">Where in the game it is shown.</param>
    void Show(string? surfaceName);

    /// <summary>The player was asked whether he wants to see it.</summary>
    void DidPrompt(string? surfaceName = null);

    void DidPromptAccept(string? surfaceName = null);

    /// <summary>The offer can be seen.</summary>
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
        : base(surfaceName) => (DidReceiveCredit, ImpressionId) = (didReceiveCredit, impressionId);

    public RewardedAdEventArgs(
        string? surfaceName,
        string? impressionId,
        bool? didReceiveCredit = null,
        LoadedAdDetails? loadedAdDetails = null,
        string? stage = null,
        AdLifeCycleCallbackDetails? adLifeCycleCallbackDetails = null)
        : base(surfaceName, stage)
    {
        (ImpressionId, DidReceiveCredit) = (impressionId, didReceiveCredit ?? false);
        (LoadedAdDetails, AdLifeCycleCallbackDetails) = (loadedAdDetails, adLifeCycleCallbackDetails);
    }

    /// <summary>Whether the player has earned the reward. Only the dismissal says so.</summary>
    public bool DidReceiveCredit { get; set; }

    public string? ImpressionId { get; set; }

    public AdLifeCycleCallbackDetails? AdLifeCycleCallbackDetails { get; set; }
}

/// <summary>A picture with which a game can offer an ad.</summary>
public class BrandedHudIcon
{
    public string? url;
    public string? title;
    public string? subtext;
    public float height;
    public float width;
}
