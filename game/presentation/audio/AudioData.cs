using Nexo;

namespace Vrelworks.Framework.Services.AudioService;

/// <summary>The clips of every sound effect, and the music.</summary>
public sealed class AudioData
{
    private const string Silent = "none";

    private static readonly string[] Effects =
    [
        "uitap", "uiinactivetap", "uiclose", "uiwindowopen", "orderwindowopen",
        "cropplanted", "cropuprooted", "cropharvested", "croprecycled", "cropdestroyed",
        "fruitcollected", "cropmerged", "fruitready", "cropdiscovered", "cropavailable", "ordercompleted",
        "productpurchased", "productpurchasedsmall", "levelup", "goldgained",
        "building_harvested", "crafting_started_juice", "crafting_started_bread", "building_pickedup", "building_placed",
        "cow_pickedup", "cow_placed", "cow_merged", "cow_harvest",
        "chicken_pickedup", "chicken_placed", "chicken_merged", "chickeng_harvest",
        "play",
    ];

    private static Task _lastLoading = Task.CompletedTask;
    private readonly Dictionary<string, Lazy<AudioClip[]>> _effectToClipMap;
    private readonly Lazy<AudioClip?> _game = new(static () => Resources.Sound("sound/music"));

    // Whoever begins anew may look for resources elsewhere, and must not be disturbed by readers from before.
    static AudioData() => ProcessState.OnReset(static () => _lastLoading.Wait());

    /// <summary>Begins to read all clips on another thread, so that none is waited for when it is first heard.</summary>
    public AudioData()
    {
        _effectToClipMap = Effects.ToDictionary(static name => name, static name => new Lazy<AudioClip[]>(() => ReadClips(name)));
        _effectToClipMap[Silent] = new Lazy<AudioClip[]>([]);
        Loading = _lastLoading = Task.Run(() =>
        {
            foreach (var clips in _effectToClipMap.Values)
            {
                _ = clips.Value;
            }
        });
    }

    /// <summary>Ends when all effects are in memory.</summary>
    public Task Loading { get; }

    /// <summary>The names of all effects that are heard.</summary>
    public static IReadOnlyList<string> EffectNames => Effects;

    /// <summary>One of the clips of an effect, by chance; none where nothing is to be heard.</summary>
    public AudioClip? GetEffectClip(string effect)
    {
        if (!_effectToClipMap.TryGetValue(effect, out var clips))
        {
            EngineConsole.LogError($"There is no sound effect '{effect}'.");
            return null;
        }

        return clips.Value.Length == 0 ? null : clips.Value[Dice.Range(0, clips.Value.Length)];
    }

    public AudioClip? GetMusic(Music music) => _game.Value;

    private static AudioClip[] ReadClips(string effect)
    {
        var clips = new List<AudioClip>();
        while (Resources.Sound($"sound/effects/{effect}-{clips.Count + 1}") is { } clip)
        {
            clips.Add(clip);
        }

        return [.. clips];
    }
}
