namespace Quenza.Ads;

/// <summary>An icon over an element of the game's interface, and behind it an ad that covers the screen and may pay.</summary>
public interface DynamicAdPlacement : IDisposable
{
    /// <summary>The icon may be as wide as it likes.</summary>
    const int DefaultMaxAdWidth = -1;

    /// <summary>The icon may be as high as it likes.</summary>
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

    /// <summary>Where the icon appears when it is shown next, in pixels of the device's screen from its upper left corner.</summary>
    void SetPosition(int x, int y, int width, int height);

    void Precache();

    void Show();

    void Hide();
}

public class DAPEventArgs : AdEventArgs
{
    /// <summary>Unlike elsewhere, an empty name stays one where no stage is told.</summary>
    public DAPEventArgs(string? surfaceName) => SurfaceName = surfaceName;

    public DAPEventArgs(string? surfaceName, string? stage)
        : base(surfaceName, stage)
    {
    }

    public DAPEventArgs(string? surfaceName, bool didReceiveCredit)
        : this(surfaceName) => DidReceiveCredit = didReceiveCredit;

    public DAPEventArgs(string? surfaceName, LoadedAdDetails? loadedAdDetails, bool isRewardedAd)
        : this(surfaceName) => (LoadedAdDetails, IsRewardedAd) = (loadedAdDetails, isRewardedAd);

    /// <summary>Whether the player has earned the reward. Only the dismissal says so.</summary>
    public bool DidReceiveCredit { get; }

    public bool IsRewardedAd { get; }
}
