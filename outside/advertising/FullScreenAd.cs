using Nexo;

namespace Outside.Advertising;

/// <summary>An ad that covers the game once: it is loaded, shown, and then it is over. What does not fit its state is ignored.</summary>
/// <param name="kind">Stands in the names of its messages: "OnInterstitialAdLoaded".</param>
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

    private static AdSimulationSettings Manners => AdPlugin.Ads.Manners;

    public void Load()
    {
        if (_state != State.Empty || Manners.Load == AdOutcome.Silent)
        {
            return;
        }

        _state = State.Loading;
        AdPlugin.Later(Manners.LoadSeconds, () =>
        {
            if (_state != State.Loading)
            {
                return;
            }

            var isGood = Manners.Load == AdOutcome.Good && Reachability.IsOnline;
            _state = isGood ? State.Loaded : State.Empty;
            if (isGood)
            {
                TellLoaded(new { SlotName = slot, SlotType = "2", CreativeType = "house", Network = "neighbours" });
            }
            else
            {
                TellFailedToLoad();
            }
        });
    }

    public void Show(string? surface)
    {
        if (_state is State.Showing or State.Ended)
        {
            return;
        }

        if (_state != State.Loaded || Manners.Show == AdOutcome.Failed)
        {
            var reason = IsLoaded ? "The screen is taken." : "The ad is not loaded.";
            _state = State.Empty;
            TellFailedToDisplay(surface ?? "", reason);
        }
        else if (Manners.Show == AdOutcome.LowMemory)
        {
            _state = State.Empty;
            TellLowMemory("show", surface ?? "");
        }
        else
        {
            _state = State.Showing;
            if (Manners.Show == AdOutcome.Good)
            {
                Begin(surface);
            }
        }
    }

    /// <summary>The program does not want it any more.</summary>
    public virtual void End() => _state = State.Ended;

    protected void Send(string message, object text) => AdPlugin.Send($"On{kind}{message}", text);

    /// <summary>After its end, another one is loaded in its place.</summary>
    protected void Renew()
    {
        if (_state == State.Showing)
        {
            _state = State.Empty;
            Load();
        }
    }

    protected virtual void TellLoaded(object details) => Send("AdLoaded", new { objectHashCode = Code, loadedAdDetails = details });

    protected virtual void TellFailedToLoad() => Send("AdFailedToLoad", new
    {
        objectHashCode = Code,
        adLifeCycleCallbackDetails = new { ErrorCode = "204", ErrorMessage = "No neighbour has anything to show." },
    });

    protected virtual void TellFailedToDisplay(string surface, string reason) => Send("AdFailedToDisplay", new
    {
        objectHashCode = Code, surfaceName = surface, adLifeCycleCallbackDetails = new { ErrorMessage = reason },
    });

    protected virtual void TellDisplayed(string surface, string impression) => TellSurface("AdDisplayed", surface);

    protected virtual void TellClicked(string surface, string impression) => TellSurface("AdClicked", surface);

    protected virtual void TellEnd(string surface, string impression, bool isWatched)
    {
        if (!isWatched)
        {
            TellSurface("AdSkipped", surface);
        }

        TellSurface("AdDismissed", surface);
    }

    protected virtual void TellLowMemory(string stage, string surface) =>
        Send("AdFailedMemoryThreshold", new { objectHashCode = Code, stage, surfaceName = surface });

    private void Begin(string? surface)
    {
        var (impression, house) = (Guid.NewGuid().ToString("N"), HouseAds.Choose(Manners.Next));
        AdPlugin.Ads.Shown.Add(new ShownAd(slot, surface));
        TellDisplayed(surface ?? "", impression);
        plugin.Track(impression, slot, surface, isBanner: false, house.Title);
        new AdScreen(house, IsRewarded)
        {
            Viewer = Manners.Viewer,
            Earned = () => plugin.Earn(impression, slot, surface),
            Clicked = () => TellClicked(surface ?? "", impression),

            // The game hears of the end when it has had a frame to come back.
            Ended = isWatched => TellEnd(surface ?? "", impression, isWatched),
        }.Show();
    }

    private void TellSurface(string message, string surface) => Send(message, new { objectHashCode = Code, surfaceName = surface });
}

/// <summary>One that pays for watching it. Its messages are fields with ":" between them.</summary>
internal sealed class RewardedFullScreenAd(AdPlugin plugin, string slot) : FullScreenAd(plugin, "Rewarded", slot)
{
    protected override bool IsRewarded => true;

    protected override void TellDisplayed(string surface, string impression) => Tell("AdDisplayed", surface, impression);

    protected override void TellClicked(string surface, string impression) => Tell("AdClicked", surface, impression);

    protected override void TellEnd(string surface, string impression, bool isWatched)
    {
        Tell("AdDismissed", isWatched ? "1" : "0", surface, impression);
        if (isWatched)
        {
            Plugin.Announce(impression);
        }
    }

    protected override void TellLowMemory(string stage, string surface) => Tell("AdFailedMemoryThreshold", stage, surface);

    private void Tell(string message, params ReadOnlySpan<string> fields) => AdPlugin.Send($"OnRewarded{message}", Fields(':', fields));
}
