using Nexo;

namespace Vrelworks.Framework.Services.AudioService;

/// <summary>Loads the clips of all sound effects and of the music, and selects the next clip to play.</summary>
public sealed class AudioData
{
    private const string EffectsFolder = "sound/effects/";
    private const string SilentEffect = "none";

    private static Task _loadingTask = Task.CompletedTask;
    private readonly Dictionary<string, Lazy<AudioClip[]>> _clipsByEffect;

    // PublicationOnly does not cache exceptions: a file that cannot be read at first can still be read later.
    private readonly Lazy<AudioClip[]> _musicClips = new(static () => LoadMusic("verse"), LazyThreadSafetyMode.PublicationOnly);
    private readonly Lazy<AudioClip[]> _natureClips = new(static () => LoadMusic("meadow"), LazyThreadSafetyMode.PublicationOnly);

    /// <summary>
    /// The position in the endless sequence of clips. Even positions are music, and odd positions are nature sounds. The first position
    /// depends on the time, for variety.
    /// </summary>
    private int _sequencePosition = 2 * Clock.Now.Minute;

    // Reset code may change the resource folder, so the background thread must have finished reading by then. Unlike Wait, WaitAny does
    // not throw if a file could not be read.
    static AudioData() => StaticState.OnReset(static () => Task.WaitAny(_loadingTask));

    /// <summary>
    /// Starts loading the sound effects and nature sounds on another thread, so that they play without delay. Music is loaded when it is
    /// first played.
    /// </summary>
    public AudioData()
    {
        var pathsByEffect = Resources.FindFiles(EffectsFolder).GroupBy(GetEffectName);
        _clipsByEffect = pathsByEffect.ToDictionary(
            static paths => paths.Key,
            static paths => new Lazy<AudioClip[]>(() => LoadClips(paths)));
        _clipsByEffect[SilentEffect] = new Lazy<AudioClip[]>([]);

        _loadingTask = Task.Run(() =>
        {
            // Reading the value of a Lazy object loads the clips.
            foreach (var clips in _clipsByEffect.Values)
            {
                _ = clips.Value;
            }

            _ = _natureClips.Value;
        });
    }

    /// <summary>Returns a random clip of the sound effect, or null if the effect is silent or unknown.</summary>
    public AudioClip? GetEffectClip(string effect)
    {
        if (!_clipsByEffect.TryGetValue(effect, out var clips))
        {
            EngineConsole.LogError($"There is no sound effect '{effect}'.");
            return null;
        }

        return clips.Value.Length == 0 ? null : clips.Value[GameRandom.Range(0, clips.Value.Length)];
    }

    /// <summary>
    /// Returns the first clip to play after music is switched on, or null if there is none. Never returns nature sounds, because the player
    /// could mistake them for silence.
    /// </summary>
    public AudioClip? GetMusic(Music music)
    {
        // An odd position would be nature sounds.
        _sequencePosition += _sequencePosition % 2;
        return TakeNextClip();
    }

    /// <summary>
    /// Returns the next clip to play, or null if there is none. Pieces of music and nature sounds (birds and water) alternate.
    /// </summary>
    public AudioClip? TakeNextClip()
    {
        var isNatureNext = _sequencePosition % 2 == 1;
        var clips = isNatureNext ? _natureClips.Value : _musicClips.Value;
        if (clips.Length == 0)
        {
            return null;
        }

        var clip = clips[_sequencePosition / 2 % clips.Length];
        _sequencePosition++;
        return clip;
    }

    /// <summary>Returns the effect name for a clip path, such as "uitap" for ".../uitap-2". An effect may have several clips.</summary>
    private static string GetEffectName(string path) => path[EffectsFolder.Length..path.LastIndexOf('-')];

    private static AudioClip[] LoadMusic(string kind) => LoadClips(Resources.FindFiles($"sound/music/{kind}"));

    private static AudioClip[] LoadClips(IEnumerable<string> paths) => [.. paths.Select(static path => Resources.LoadSound(path)!)];
}
