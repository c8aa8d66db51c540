namespace Quenza.Ads;

/// <summary>A full-screen ad shown during a break in the game.</summary>
public interface InterstitialAd : IDisposable
{
    event EventHandler<AdEventArgs>? AdLoaded;

    event EventHandler<EventArgs>? AdFailedToLoad;

    event EventHandler<AdEventArgs>? AdDisplayed;

    event EventHandler<AdEventArgs>? AdClicked;

    event EventHandler<AdEventArgs>? AdFailedToDisplay;

    event EventHandler<AdEventArgs>? AdFailedMemoryThreshold;

    event EventHandler<AdEventArgs>? AdDismissed;

    /// <summary>Raised when the player closes the ad early. <see cref="AdDismissed"/> is raised as well.</summary>
    event EventHandler<EventArgs>? AdSkipped;

    bool Available { get; }

    string? SlotName { get; }

    BrandedHudIcon? BrandedHudIcon { get; }

    string? OfferImageUrl { get; }

    void Precache();

    void Show(string? surfaceName);
}

/// <summary>A full-screen ad shown before the game starts.</summary>
/// <remarks>It has no surface name, because it is not shown at a specific place in the game.</remarks>
public interface PrestitialAd : IDisposable
{
    event EventHandler<EventArgs>? AdLoaded;

    event EventHandler<EventArgs>? AdDisplayed;

    event EventHandler<EventArgs>? AdDismissed;

    event EventHandler<EventArgs>? AdSkipped;

    event EventHandler<EventArgs>? AdFailedToLoad;

    event EventHandler<EventArgs>? AdClicked;

    event EventHandler<EventArgs>? AdFailedToDisplay;

    event EventHandler<AdEventArgs>? AdFailedMemoryThreshold;

    bool Available { get; }

    string? SlotName { get; }

    void Precache();

    /// <summary>Shows the ad if it is loaded.</summary>
    void Show();
}

/// <summary>The types of messages that the plug-in sends about full-screen ads.</summary>
internal enum FullScreenAdMessageType
{
    AdLoaded = 0,
    AdDisplayed = 1,
    AdClicked = 2,
    AdDismissed = 3,
    AdSkipped = 4,
    AdFailedToDisplay = 5,
    AdFailedToLoad = 6,
    AdFailedMemoryThreshold = 7,
}

/// <summary>Shows the consent dialog. The plug-in requests this dialog by displaying a placeholder ad.</summary>
internal static class ConsentDialog
{
    /// <summary>Shows the consent dialog if the displayed ad is the placeholder that requests the dialog.</summary>
    /// <param name="onClosed">Called when the dialog was closed or could not be shown. Not called for other ads.</param>
    public static void ShowIfConsentAd(string? creativeType, string warningPrefix, Action onClosed)
    {
        if (!string.Equals(creativeType, ConsentManager.CMP_STRING, StringComparison.OrdinalIgnoreCase))
        {
            return;
        }

        ConsentManager.Instance.ShowFirstLayer(error =>
        {
            if (!string.IsNullOrWhiteSpace(error))
            {
                AdLogger.Warning(warningPrefix + error);
            }

            onClosed();
        });
    }
}
