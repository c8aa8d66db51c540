using Nexo;

namespace Outside.Advertising;

/// <summary>An ad that was shown.</summary>
/// <param name="Slot">The place that was sold.</param>
/// <param name="Surface">Where in the game it came up, if the game has said so.</param>
public sealed record ShownAd(string Slot, string? Surface);

/// <summary>
/// The practice ads of this device: ads of the farm's neighbours behind the calls of an ad plug-in. Developers change how they behave, which
/// lasts, and see what they were told.
/// </summary>
public sealed class SimulatedAds
{
    private const string Key = "practice_ads";
    private const int Remembered = 300;
    private readonly Queue<string> _events = [];
    private AdSimulationSettings? _manners;

    /// <summary>The names of all house ads.</summary>
    public static IReadOnlyList<string> Titles { get; } = [.. HouseAds.Titles];

    public AdSimulationSettings Manners
    {
        get => _manners ??= Read();
        set
        {
            _manners = value;
            Preferences.SetText(Key, RecordJson.Write(value));
            Preferences.SaveSoon();
        }
    }

    /// <summary>The ads that have covered the game in this run, in order.</summary>
    public List<ShownAd> Shown { get; } = [];

    /// <summary>The slot whose banner can be seen now.</summary>
    public string? Banner { get; internal set; }

    /// <summary>What the player has decided, as the networks were told: networks with whether they may have his data.</summary>
    public string? Consent { get; internal set; }

    /// <summary>Whether the law asks for his consent, as far as they know.</summary>
    public bool IsSubjectToGdpr { get; internal set; }

    /// <summary>The last calls and events, secrets masked.</summary>
    public IEnumerable<string> Events => _events;

    internal void Note(string text)
    {
        if (_events.Count == Remembered)
        {
            _events.Dequeue();
        }

        _events.Enqueue(text);
    }

    private static AdSimulationSettings Read()
    {
        try
        {
            return Preferences.GetText(Key) is { Length: > 0 } text ? RecordJson.Read<AdSimulationSettings>(text) ?? new AdSimulationSettings() : new AdSimulationSettings();
        }
        catch (JsonFormatException e)
        {
            EngineConsole.LogWarning($"The practice ads behave as usual again: {e.Message}");
            return new AdSimulationSettings();
        }
    }
}
