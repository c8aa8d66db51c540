namespace Quenza.Ads;

/// <summary>An ad between two moments of play.</summary>
public interface InterstitialAd : IDisposable
{
    event EventHandler<AdEventArgs>? AdLoaded;

    event EventHandler<EventArgs>? AdFailedToLoad;

    event EventHandler<AdEventArgs>? AdDisplayed;

    event EventHandler<AdEventArgs>? AdClicked;

    event EventHandler<AdEventArgs>? AdFailedToDisplay;

    event EventHandler<AdEventArgs>? AdFailedMemoryThreshold;

    event EventHandler<AdEventArgs>? AdDismissed;

    /// <summary>The advertisement was closed before its end; <see cref="AdDismissed"/> still comes.</summary>
    event EventHandler<EventArgs>? AdSkipped;

    bool Available { get; }

    string? SlotName { get; }

    BrandedHudIcon? BrandedHudIcon { get; }

    string? OfferImageUrl { get; }

    void Precache();

    void Show(string? surfaceName);
}

/// <summary>An ad before the play, which belongs to no surface.</summary>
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

    /// <summary>Shows it if it is loaded.</summary>
    void Show();
}

/// <summary>What the plug-in says of ads that cover the screen.</summary>
internal enum FullScreenMessageType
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

/// <summary>Some ads are only a way to ask the player for his consent.</summary>
internal static class ConsentScreen
{
    /// <param name="onClosed">Runs when the question is answered or cannot be asked. An ad that is no such screen never runs it.</param>
    public static void ShowFor(string? creativeType, string warning, Action onClosed)
    {
        if (string.Equals(creativeType, ConsentManager.CMP_STRING, StringComparison.OrdinalIgnoreCase))
        {
            ConsentManager.Instance.ShowFirstLayer(error =>
            {
                if (!string.IsNullOrWhiteSpace(error))
                {
                    AdLogger.Warning(warning + error);
                }

                onClosed();
            });
        }
    }
}
