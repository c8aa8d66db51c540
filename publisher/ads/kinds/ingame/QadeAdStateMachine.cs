namespace Quenza.Ads.Engine.QuenzaInGame;

public enum DisplayStates
{
    Idle = 0,

    /// <summary>The ad should be displayed, but is not loaded yet.</summary>
    Waiting = 1,
    Displayed = 2,
}

public enum LoadState
{
    Idle = 0,
    Loading = 1,
    Failed = 2,
    Ready = 3,
}

/// <summary>The loading and display state of an in-game ad.</summary>
public class QadeAdStateMachine
{
    public DisplayStates DisplayState { get; private set; }

    public LoadState LoadState { get; private set; }

    public void LoadAd() => LoadState = LoadState.Loading;

    /// <summary>
    /// Marks the ad as loaded. An ad that is waiting to be displayed keeps waiting until <see cref="DisplayedAd"/> or
    /// <see cref="ShowAd"/> is called.
    /// </summary>
    public void LoadedAd() => LoadState = LoadState.Ready;

    public void LoadAdFailed() => LoadState = LoadState.Failed;

    public void ShowAd() => DisplayState = LoadState == LoadState.Ready ? DisplayStates.Displayed : DisplayStates.Waiting;

    public void DisplayedAd() => DisplayState = DisplayStates.Displayed;

    public void HideAd() => DisplayState = DisplayStates.Idle;

    public void DestroyAd()
    {
        LoadState = LoadState.Idle;
        DisplayState = DisplayStates.Idle;
    }
}
