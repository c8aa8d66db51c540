namespace Quenza.Ads.Engine.QuenzaInGame;

/// <summary>Specifies whether the optional module for in-game ads may be used.</summary>
public enum QIGControlState
{
    NotSet = 0,
    Enabled = 1,
    Disabled = 2,
}

/// <summary>The initialisation status of the optional module for in-game ads.</summary>
public enum QIGInitStatus
{
    NotInitialized = 0,
    Disabled = 1,
    InProgress = 2,
    Initialized = 3,
}

/// <summary>
/// The optional module that draws ads in the game's scene. It is created by reflection and needs a parameterless constructor.
/// </summary>
public interface IQuenzaInGameManager : IDisposable
{
    QIGInitStatus InitStatus { get; }

    ReportCreator ReportCreator { get; }

    void Init();

    /// <summary>Loads an ad using the details provided by the plug-in.</summary>
    void LoadAd(string? adSlot, string? surfaceName, QuenzaInGameAdDetails? qigDetails);

    void OnLoadAdFailed(string? adSlot, string? surfaceName);

    /// <param name="quenzaInGameAdDelegate">Receives the events of the ad.</param>
    void CreateAd(string? adSlot, string? surfaceName, IQuenzaInGameAdDelegate? quenzaInGameAdDelegate);

    void SelectAds(string? adSlot, string? surfaceName);

    void SetAdContainer(string? slotName, string? surfaceName, IQuenzaInGameAdContainer? container);

    void DestroyAd(string? adSlot, string? surfaceName);

    void ShowAd(string? adSlot, string? surfaceName);

    void HideAd(string? adSlot, string? surfaceName);

    string? GetProviderVersion();
}

/// <summary>Receives the events of one in-game ad.</summary>
public interface IQuenzaInGameAdDelegate
{
    QuenzaInGameAdEvent OnQIGAdLoaded { get; }

    QuenzaInGameAdEvent OnQIGAdDisplayed { get; }

    QuenzaInGameAdEvent OnQIGAdClicked { get; }

    QuenzaInGameAdEvent OnQIGAdFailedToLoad { get; }

    QuenzaInGameAdEvent OnQIGAdPaid { get; }

    QuenzaInGameAdEvent OnQIGAdDestroyed { get; }
}

/// <summary>The position in the game's scene where an in-game ad is drawn.</summary>
public interface IQuenzaInGameAdContainer;

public interface IQuenzaInGameEventArgs
{
    string? SlotName { get; }

    string? SurfaceName { get; }

    string? Stage { get; }

    string? Error { get; }

    AdRevenueDetails? AdRevenueDetails { get; }
}

public class QuenzaInGameAdEvent : AdEvent<object?, IQuenzaInGameEventArgs>;
