namespace Quenza.Ads.Engine.QuenzaInGame;

/// <summary>Whether the optional module for ads within the game's scene may be used.</summary>
public enum QIGControlState
{
    NotSet = 0,
    Enabled = 1,
    Disabled = 2,
}

public enum QIGInitStatus
{
    NotInitialized = 0,
    Disabled = 1,
    InProgress = 2,
    Initialized = 3,
}

/// <summary>The optional module that draws ads within the game's scene. It is made without arguments, by its name.</summary>
public interface IQuenzaInGameManager : IDisposable
{
    QIGInitStatus InitStatus { get; }

    ReportCreator ReportCreator { get; }

    void Init();

    /// <summary>The plug-in has told what the ad of this slot and surface needs.</summary>
    void LoadAd(string? adSlot, string? surfaceName, QuenzaInGameAdDetails? qigDetails);

    void OnLoadAdFailed(string? adSlot, string? surfaceName);

    /// <param name="quenzaInGameAdDelegate">Hears what becomes of it.</param>
    void CreateAd(string? adSlot, string? surfaceName, IQuenzaInGameAdDelegate? quenzaInGameAdDelegate);

    void SelectAds(string? adSlot, string? surfaceName);

    void SetAdContainer(string? slotName, string? surfaceName, IQuenzaInGameAdContainer? container);

    void DestroyAd(string? adSlot, string? surfaceName);

    void ShowAd(string? adSlot, string? surfaceName);

    void HideAd(string? adSlot, string? surfaceName);

    string? GetProviderVersion();
}

/// <summary>What a game hears of one ad within its scene.</summary>
public interface IQuenzaInGameAdDelegate
{
    QuenzaInGameAdEvent OnQIGAdLoaded { get; }

    QuenzaInGameAdEvent OnQIGAdDisplayed { get; }

    QuenzaInGameAdEvent OnQIGAdClicked { get; }

    QuenzaInGameAdEvent OnQIGAdFailedToLoad { get; }

    QuenzaInGameAdEvent OnQIGAdPaid { get; }

    QuenzaInGameAdEvent OnQIGAdDestroyed { get; }
}

/// <summary>The place in the game's scene where an ad is drawn.</summary>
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
