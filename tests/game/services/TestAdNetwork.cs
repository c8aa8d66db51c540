using Nexo;
using Outside.Advertising;

namespace Game.Tests.Services;

/// <summary>Always has something to show, and notes what was shown.</summary>
internal sealed class TestAdNetwork : IAdNetwork
{
    private readonly HashSet<string> _loaded = [];

    /// <summary>How the player ends the next ones.</summary>
    public AdEnd End { get; set; } = AdEnd.Watched;

    /// <summary>The places at which something was shown, in order.</summary>
    public List<string> Shown { get; } = [];

    public string? Banner { get; private set; }

    /// <summary>Answers the game's start when it is run; by default at once.</summary>
    public Action<Action> WhenStarted { get; set; } = MainThread.Post;

    public void Start(Action<bool> answer) => WhenStarted(() => answer(true));

    public bool IsLoaded(string place) => _loaded.Contains(place);

    public void Load(string place, Action<bool> answer) => MainThread.Post(() =>
    {
        _loaded.Add(place);
        answer(true);
    });

    public void Show(string place, Action<AdEnd> end)
    {
        _loaded.Remove(place);
        Shown.Add(place);
        var given = End;
        MainThread.Post(() => end(given));
    }

    public void ShowBanner(string place, float height) => Banner = $"{place} at {height}";

    public void HideBanner(string place) => Banner = null;
}
