namespace Quenza.Ads;

/// <summary>An icon over a UI element that opens a full-screen ad, which may give a reward.</summary>
public interface DynamicAdPlacement : IDisposable
{
    /// <summary>The default maximum width of an ad placement's icon. The value -1 means unlimited.</summary>
    const int DefaultMaxAdWidth = -1;

    /// <summary>The default maximum height of an ad placement's icon. The value -1 means unlimited.</summary>
    const int DefaultMaxAdHeight = -1;

    event EventHandler<DAPEventArgs>? DAPIconLoaded;

    event EventHandler<DAPEventArgs>? DAPIconDisplayed;

    event EventHandler<DAPEventArgs>? DAPIconClicked;

    event EventHandler<DAPEventArgs>? DAPIconFailedToDisplay;

    event EventHandler<DAPEventArgs>? DAPFailedMemoryThreshold;

    event EventHandler<DAPEventArgs>? FullScreenAdDisplayed;

    event EventHandler<DAPEventArgs>? FullScreenAdClicked;

    event EventHandler<DAPEventArgs>? FullScreenAdFailedToDisplay;

    event EventHandler<DAPEventArgs>? FullScreenAdFailedToLoad;

    event EventHandler<DAPEventArgs>? FullScreenAdLoaded;

    event EventHandler<DAPEventArgs>? FullScreenAdDismissed;

    string? SlotName { get; }

    string? SurfaceName { get; }

    /// <summary>
    /// Sets the area of the ad placement's icon, in device pixels from the upper-left corner of the screen. Takes effect when the icon is
    /// next shown.
    /// </summary>
    void SetPosition(int x, int y, int width, int height);

    void Precache();

    void Show();

    void Hide();
}

public class DAPEventArgs : AdEventArgs
{
    /// <summary>
    /// Creates arguments with the given surface name, even if it is empty. The constructor with a stage replaces an empty name with null.
    /// </summary>
    public DAPEventArgs(string? surfaceName) => SurfaceName = surfaceName;

    public DAPEventArgs(string? surfaceName, string? stage)
        : base(surfaceName, stage)
    {
    }

    public DAPEventArgs(string? surfaceName, bool didReceiveCredit)
        : this(surfaceName) => DidReceiveCredit = didReceiveCredit;

    public DAPEventArgs(string? surfaceName, LoadedAdDetails? loadedAdDetails, bool isRewardedAd)
        : this(surfaceName)
    {
        LoadedAdDetails = loadedAdDetails;
        IsRewardedAd = isRewardedAd;
    }

    /// <summary>Whether the player has earned the reward. Only set when the ad is dismissed.</summary>
    public bool DidReceiveCredit { get; }

    public bool IsRewardedAd { get; }
}
