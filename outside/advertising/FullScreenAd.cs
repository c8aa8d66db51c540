using Nexo;

namespace Outside.Advertising;

/// <summary>
/// A full-screen ad, which can be shown once after it has loaded. If it is shown too early, the program receives an error. Other calls
/// that are invalid in its current state, such as showing it twice, are ignored.
/// </summary>
/// <param name="kind">The kind of ad as it is written in message names, such as "Interstitial" in "OnInterstitialAdLoaded".</param>
internal class FullScreenAd(AdPlugin plugin, string kind, string slot) : AdObject
{
    private State _state;

    private enum State
    {
        Empty,
        Loading,
        Loaded,
        Showing,
        Ended,
    }

    public string Slot => slot;

    public bool IsLoaded => _state == State.Loaded;

    protected AdPlugin Plugin => plugin;

    protected virtual bool IsRewarded => false;

    private static AdSimulationSettings Settings => AdPlugin.Ads.Settings;

    public void Load()
    {
        if (_state != State.Empty || Settings.Load == AdOutcome.NoResponse)
        {
            return;
        }

        _state = State.Loading;
        AdPlugin.RunLater(Settings.LoadSeconds, FinishLoading);
    }

    public void Show(string? surface)
    {
        if (_state is State.Showing or State.Ended)
        {
            return;
        }

        if (_state != State.Loaded || Settings.Show == AdOutcome.Failed)
        {
            var reason = IsLoaded ? "The ad cannot be displayed." : "The ad is not loaded.";
            _state = State.Empty;
            SendFailedToDisplay(surface ?? "", reason);
            return;
        }

        if (Settings.Show == AdOutcome.LowMemory)
        {
            _state = State.Empty;
            SendLowMemory("show", surface ?? "");
            return;
        }

        // With any other setting, the program receives no response, as if the ad had never appeared.
        _state = State.Showing;
        if (Settings.Show == AdOutcome.Succeeded)
        {
            StartShowing(surface);
        }
    }

    /// <summary>Called when the program no longer needs the ad.</summary>
    public virtual void Release() => _state = State.Ended;

    protected void Send(string message, object data) => AdPlugin.SendMessage($"On{kind}{message}", data);

    /// <summary>Starts loading the next ad. Called when the current ad has been closed.</summary>
    protected void LoadNext()
    {
        if (_state == State.Showing)
        {
            _state = State.Empty;
            Load();
        }
    }

    protected virtual void SendLoaded(object details) =>
        Send("AdLoaded", new { objectHashCode = ObjectHashCode, loadedAdDetails = details });

    protected virtual void SendFailedToLoad() => Send("AdFailedToLoad", new
    {
        objectHashCode = ObjectHashCode,
        adLifeCycleCallbackDetails = new { ErrorCode = "204", ErrorMessage = "No ad is available." },
    });

    protected virtual void SendFailedToDisplay(string surface, string reason) => Send("AdFailedToDisplay", new
    {
        objectHashCode = ObjectHashCode,
        surfaceName = surface,
        adLifeCycleCallbackDetails = new { ErrorMessage = reason },
    });

    protected virtual void SendDisplayed(string surface, string impressionId) => SendWithSurface("AdDisplayed", surface);

    protected virtual void SendClicked(string surface, string impressionId) => SendWithSurface("AdClicked", surface);

    protected virtual void SendDismissed(string surface, string impressionId, bool isWatched)
    {
        if (!isWatched)
        {
            SendWithSurface("AdSkipped", surface);
        }

        SendWithSurface("AdDismissed", surface);
    }

    protected virtual void SendLowMemory(string stage, string surface) =>
        Send("AdFailedMemoryThreshold", new { objectHashCode = ObjectHashCode, stage, surfaceName = surface });

    private void FinishLoading()
    {
        if (_state != State.Loading)
        {
            return;
        }

        if (Settings.Load == AdOutcome.Succeeded && Reachability.IsOnline)
        {
            _state = State.Loaded;
            SendLoaded(new { SlotName = slot, SlotType = AdPlugin.FullScreenSlotType, CreativeType = "house", Network = "neighbours" });
        }
        else
        {
            _state = State.Empty;
            SendFailedToLoad();
        }
    }

    private void StartShowing(string? surface)
    {
        var impressionId = Guid.NewGuid().ToString("N");
        var houseAd = HouseAds.Create(Settings.Next);
        AdPlugin.Ads.ShownAds.Add(new ShownAd(slot, surface));
        SendDisplayed(surface ?? "", impressionId);
        plugin.ReportImpression(impressionId, slot, surface, isBanner: false, houseAd.Title);
        new AdScreen(houseAd, IsRewarded)
        {
            Viewer = Settings.Viewer,
            OnEarned = () => plugin.StoreReward(impressionId, slot, surface),
            OnClicked = () => SendClicked(surface ?? "", impressionId),

            // The overlay calls this a frame after the game has resumed.
            OnEnded = isWatched => SendDismissed(surface ?? "", impressionId, isWatched),
        }.Show();
    }

    private void SendWithSurface(string message, string surface) =>
        Send(message, new { objectHashCode = ObjectHashCode, surfaceName = surface });
}

/// <summary>
/// An ad with a reward for watching it to the end. Most of its messages consist of fields separated by colons, instead of JSON.
/// </summary>
internal sealed class RewardedFullScreenAd(AdPlugin plugin, string slot) : FullScreenAd(plugin, "Rewarded", slot)
{
    protected override bool IsRewarded => true;

    protected override void SendDisplayed(string surface, string impressionId) => SendFields("AdDisplayed", surface, impressionId);

    protected override void SendClicked(string surface, string impressionId) => SendFields("AdClicked", surface, impressionId);

    protected override void SendDismissed(string surface, string impressionId, bool isWatched)
    {
        SendFields("AdDismissed", isWatched ? "1" : "0", surface, impressionId);
        if (isWatched)
        {
            Plugin.ReportReward(impressionId);
        }
    }

    protected override void SendLowMemory(string stage, string surface) => SendFields("AdFailedMemoryThreshold", stage, surface);

    private void SendFields(string message, params ReadOnlySpan<string> fields) =>
        AdPlugin.SendMessage($"OnRewarded{message}", JoinFields(':', fields));
}
