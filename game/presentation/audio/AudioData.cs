using Nexo;

namespace Vrelworks.Framework.Services.AudioService;

/// <summary>The clips of every sound effect, and the music.</summary>
public sealed class AudioData
{
    private const string Folder = "sound/effects/";
    private const string Silent = "none";

    private static Task _lastLoading = Task.CompletedTask;
    private readonly Dictionary<string, Lazy<AudioClip[]>> _effectToClipMap;

    // The farm begins with music, so a file that cannot be read at once must not fail every later attempt.
    private readonly Lazy<AudioClip[]> _verses = new(static () => FindMusic("verse"), LazyThreadSafetyMode.PublicationOnly);
    private readonly Lazy<AudioClip[]> _rests = new(static () => FindMusic("meadow"), LazyThreadSafetyMode.PublicationOnly);

    /// <summary>Whoever looks in several times a day is greeted with another verse.</summary>
    private int _piece = 2 * Clock.Now.Minute;

    // Whoever begins anew may look for resources elsewhere, and must not be disturbed by readers from before.
    static AudioData() => ProcessState.OnReset(static () => _lastLoading.Wait());

    /// <summary>Begins to read all clips on another thread, so that none is waited for when it is first heard.</summary>
    public AudioData()
    {
        // Each effect may have several clips: "uitap-1", "uitap-2".
        _effectToClipMap = Resources.FindFiles(Folder).GroupBy(static path => path[Folder.Length..path.LastIndexOf('-')]).ToDictionary(
            static effect => effect.Key,
            static effect => new Lazy<AudioClip[]>(() => [.. effect.Select(static path => Resources.LoadSound(path)!)]));
        _effectToClipMap[Silent] = new Lazy<AudioClip[]>([]);
        _lastLoading = Task.Run(() =>
        {
            foreach (var clips in _effectToClipMap.Values)
            {
                _ = clips.Value;
            }

            _ = _rests.Value;
        });
    }

    /// <summary>One of the clips of an effect, by chance; none where nothing is to be heard.</summary>
    public AudioClip? GetEffectClip(string effect)
    {
        if (!_effectToClipMap.TryGetValue(effect, out var clips))
        {
            EngineConsole.LogError($"There is no sound effect '{effect}'.");
            return null;
        }

        return clips.Value.Length == 0 ? null : clips.Value[GameRandom.Range(0, clips.Value.Length)];
    }

    /// <summary>What music begins with: a verse. Whoever has just switched it on would take birds and water for silence.</summary>
    public AudioClip? GetMusic(Music music)
    {
        _piece += _piece % 2;
        return GetNextMusic(music);
    }

    /// <summary>What is to be heard next: a verse, birds and water for a while, another verse.</summary>
    public AudioClip? GetNextMusic(Music music)
    {
        var pieces = _piece % 2 == 0 ? _verses.Value : _rests.Value;
        return pieces.Length == 0 ? null : pieces[_piece++ / 2 % pieces.Length];
    }

    private static AudioClip[] FindMusic(string kind) =>
        [.. Resources.FindFiles($"sound/music/{kind}").Select(static path => Resources.LoadSound(path)!)];
}
