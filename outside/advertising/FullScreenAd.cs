using Nexo;
using Outside.Phone;

namespace Outside.Advertising;

/// <summary>An ad that covers the game once: it is loaded, shown, and then it is over. What does not fit its state is ignored.</summary>
/// <param name="kind">Stands in the names of its messages: "OnInterstitialAdLoaded".</param>
internal class FullScreenAd(AdPlugin plugin, string kind, string slot) : JavaObject
{
    private static int _count;

    private readonly int _code = NextCode();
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

    private static AdManners Manners => AdPlugin.Ads.Manners;

    /// <summary>By this code the messages name the ad, so no two may share one. It can be below 0.</summary>
    public override int GetHashCode() => _code;

    public override bool Equals(object? obj) => ReferenceEquals(this, obj);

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
            Send(isGood ? "AdLoaded" : "AdFailedToLoad", new
            {
                objectHashCode = $"{_code}",
                loadedAdDetails = isGood ? new { SlotName = slot, SlotType = "2", CreativeType = "house", Network = "neighbours" } : null,
                adLifeCycleCallbackDetails = isGood ? null : new { ErrorCode = "204", ErrorMessage = "No neighbour has anything to show." },
            });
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
            _state = State.Empty;
            Send("AdFailedToDisplay", new { objectHashCode = $"{_code}", surfaceName = surface ?? "" });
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
    public void End() => _state = State.Ended;

    protected void Send(string message, object text) => AdPlugin.Send($"On{kind}{message}", text);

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
        Send("AdFailedMemoryThreshold", new { objectHashCode = $"{_code}", stage, surfaceName = surface });

    private static int NextCode()
    {
        _count++;
        return _count % 2 == 0 ? _count : -_count;
    }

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

            // The game hears of the end in its first frame after the ad.
            Ended = isWatched => TellEnd(surface ?? "", impression, isWatched),
        }.Show();
    }

    private void TellSurface(string message, string surface) => Send(message, new { objectHashCode = $"{_code}", surfaceName = surface });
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

    private void Tell(string message, params string[] fields) => AdPlugin.Send($"OnRewarded{message}", $"{GetHashCode()}:{string.Join(':', fields)}");
}
