using Nexo;

namespace Outside.Advertising;

/// <summary>Describes a full-screen ad that has been shown.</summary>
/// <param name="Slot">The ad slot, which is the unit that advertisers book.</param>
/// <param name="Surface">The part of the game in which the ad appeared, or null if the game has not named it.</param>
public sealed record ShownAd(string Slot, string? Surface);

/// <summary>Simulates the advertisements of an ad plug-in. The ads are fictional and promote the farm's neighbours.</summary>
/// <remarks>Developers can change the behaviour of the plug-in, which is stored, and inspect the calls that it has received.</remarks>
public sealed class SimulatedAds
{
    private const string Key = "practice_ads";
    private const int MaximumEvents = 300;
    private readonly Queue<string> _events = [];
    private AdSimulationSettings? _settings;

    /// <summary>The titles of all house ads.</summary>
    public static IReadOnlyList<string> HouseAdTitles { get; } = [.. HouseAds.Titles];

    public AdSimulationSettings Settings
    {
        get => _settings ??= LoadSettings();
        set
        {
            _settings = value;
            Preferences.SetText(Key, RecordJson.Write(value));
            Preferences.SaveSoon();
        }
    }

    /// <summary>The full-screen ads that have been shown since the program started, in order.</summary>
    public List<ShownAd> ShownAds { get; } = [];

    /// <summary>
    /// The name of the ad slot that shows a banner at the moment, or null if there is none. If there are several banners, the slot of the
    /// latest one.
    /// </summary>
    public string? BannerSlot => VisibleBanners.LastOrDefault()?.Slot;

    /// <summary>
    /// The player's consent as it was passed to the ad networks: a JSON object that states for each network whether it may use the player's
    /// data.
    /// </summary>
    public string? Consent { get; internal set; }

    /// <summary>Whether the ad networks were told that the GDPR applies to the player.</summary>
    public bool IsSubjectToGdpr { get; internal set; }

    /// <summary>The latest calls to the ad plug-in and messages from it, with secrets masked.</summary>
    public IEnumerable<string> Events => _events;

    /// <summary>The banners that are on the screen at the moment, in the order in which they appeared.</summary>
    internal List<BannerAd> VisibleBanners { get; } = [];

    internal void AddEvent(string description)
    {
        if (_events.Count == MaximumEvents)
        {
            _events.Dequeue();
        }

        _events.Enqueue(description);
    }

    private static AdSimulationSettings LoadSettings()
    {
        var text = Preferences.GetText(Key);
        if (string.IsNullOrEmpty(text))
        {
            return new AdSimulationSettings();
        }

        try
        {
            return RecordJson.Read<AdSimulationSettings>(text) ?? new AdSimulationSettings();
        }
        catch (JsonFormatException e)
        {
            EngineConsole.LogWarning(
                $"The settings of the simulated advertisements are reset, because they cannot be read: {e.Message}");
            return new AdSimulationSettings();
        }
    }
}
