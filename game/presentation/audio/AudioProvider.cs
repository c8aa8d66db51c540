using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Orchado;

namespace Vrelworks.Framework.Services.AudioService;

/// <summary>Plays sound effects and music, depending on the player's settings.</summary>
public sealed class AudioProvider : AbstractService, IMusicAudio, IAudio
{
    public const string SFX_ENABLED = "sfx_enabled";
    public const string MUSIC_ENABLED = "music_enabled";

    /// <summary>
    /// The minimum time before the same sound effect is played again, in seconds. Prevents noise when the player harvests many plants at
    /// once.
    /// </summary>
    private const float MinimumEffectInterval = 0.045f;

    /// <summary>
    /// The sources of the sound effects. The first source plays all sounds that need neither a loop nor a different pitch. Each of the
    /// others plays one sound at a time.
    /// </summary>
    private readonly List<AudioSource> _audioSources = [];
    private readonly Dictionary<string, AudioSource> _loopingSounds = [];
    private readonly Dictionary<string, float> _lastPlayTimes = [];
    private SceneObject _audioPlayer = null!;
    private AudioSource _musicSource = null!;
    private AudioData _clips = null!;
    private bool _isSfxOn = true;
    private bool _isMusicOn = true;
    private Music _currentMusic;

    public void Awake()
    {
    }

    public void Start()
    {
        var settings = GameServices.GetDB();
        _isSfxOn = settings.GetBool(SFX_ENABLED, true);
        _isMusicOn = settings.GetBool(MUSIC_ENABLED, true);
        settings.AddListener(SFX_ENABLED, OnSfxSettingsChanged);
        settings.AddListener(MUSIC_ENABLED, OnMusicSettingsChanged);
        _audioPlayer = CreatePersistentObject("AudioPlayer");

        // One source for PlayOnce, and one for the first sound that needs its own source.
        CreateNewSource();
        CreateNewSource();

        _musicSource = CreatePersistentObject("MusicPlayer").Add<AudioSource>();
        _musicSource.Object.Add(new MusicSequencer { Source = _musicSource, PlayNext = PlayNextMusic });

        _clips = new AudioData();
        Sounds.AreMuted = IsMuted;
    }

    public void Destroy()
    {
        _audioSources.Clear();
        _loopingSounds.Clear();
        var settings = GameServices.GetDB();
        settings.RemoveListener(SFX_ENABLED, OnSfxSettingsChanged);
        settings.RemoveListener(MUSIC_ENABLED, OnMusicSettingsChanged);
        _audioPlayer.Destroy();
        _musicSource.Object.Destroy();
    }

    public void PlayEffect(string effect, float volume, float pitch, bool isLoop)
    {
        if (!_isSfxOn)
        {
            return;
        }

        var clip = _clips.GetEffectClip(effect);
        if (clip == null)
        {
            return;
        }

        var needsOwnSource = isLoop || pitch != 1;
        if (!needsOwnSource)
        {
            PlayOnce(effect, clip, volume);
            return;
        }

        var source = GiveSource();
        source.Clip = clip;
        source.Volume = volume;
        source.Pitch = pitch;
        source.IsLooping = isLoop;
        source.Play();
        if (isLoop)
        {
            _loopingSounds[effect] = source;
        }
    }

    public bool IsMuted() => !_isSfxOn;

    public void ToggleAudio() => GameServices.GetDB().SetBool(SFX_ENABLED, !_isSfxOn, flush: true);

    public void StopEffect(string effect)
    {
        if (_loopingSounds.Remove(effect, out var source))
        {
            source.IsLooping = false;
            source.Stop();
        }
    }

    public void PauseLoopingSounds()
    {
        foreach (var source in _loopingSounds.Values)
        {
            source.Pause();
        }
    }

    public void UnpauseLoopingSounds()
    {
        foreach (var source in _loopingSounds.Values)
        {
            source.Resume();
        }
    }

    public void SetMusic(Music music) => _currentMusic = music;

    public void PlayMusic(float volume, float pitch)
    {
        if (!_isMusicOn)
        {
            return;
        }

        var clip = _clips.GetMusic(_currentMusic);
        if (clip == null)
        {
            return;
        }

        _musicSource.Clip = clip;
        _musicSource.Volume = volume;
        _musicSource.Pitch = pitch;

        // The MusicSequencer starts another piece when this one has ended.
        _musicSource.IsLooping = false;
        _musicSource.Play();
    }

    public void PauseMusic() => _musicSource.Pause();

    public void UnpauseMusic()
    {
        if (_isMusicOn)
        {
            _musicSource.Resume();
        }
    }

    public bool IsMusicMuted() => !_isMusicOn;

    public void ToggleMusic() => GameServices.GetDB().SetBool(MUSIC_ENABLED, !_isMusicOn, flush: true);

    private static SceneObject CreatePersistentObject(string name)
    {
        var player = SceneObject.Create(name);
        player.KeepAcrossScenes();
        return player;
    }

    private void PlayNextMusic()
    {
        _musicSource.Clip = _clips.TakeNextClip();
        _musicSource.Play();
    }

    private void PlayOnce(string effect, AudioClip clip, float volume)
    {
        var hasJustPlayed = _lastPlayTimes.TryGetValue(effect, out var lastPlayTime)
            && Time.RealTime - lastPlayTime < MinimumEffectInterval;
        if (hasJustPlayed)
        {
            return;
        }

        _lastPlayTimes[effect] = Time.RealTime;

        // The first source plays all sounds that need neither a loop nor a different pitch.
        _audioSources[0].PlayOnce(clip, volume);
    }

    /// <summary>
    /// Returns an unused audio source, creating one if necessary. The source of a looping sound stays in use while the sound is paused or
    /// muted.
    /// </summary>
    private AudioSource GiveSource()
    {
        // The first source is reserved for PlayOnce.
        for (var i = 1; i < _audioSources.Count; i++)
        {
            var unusedSource = _audioSources[i];
            if (!unusedSource.IsPlaying && !_loopingSounds.ContainsValue(unusedSource))
            {
                return unusedSource;
            }
        }

        return CreateNewSource();
    }

    private AudioSource CreateNewSource()
    {
        var source = _audioPlayer.Add<AudioSource>();
        _audioSources.Add(source);
        return source;
    }

    private void OnSfxSettingsChanged(object setting, object? currentValue)
    {
        _isSfxOn = currentValue is true;
        foreach (var source in _audioSources.Where(static source => source.IsLooping))
        {
            if (_isSfxOn)
            {
                source.Play();
            }
            else
            {
                source.Stop();
            }
        }
    }

    private void OnMusicSettingsChanged(object setting, object? currentValue)
    {
        _isMusicOn = currentValue is true;
        if (_isMusicOn)
        {
            PlayMusic(volume: 1, pitch: 1);
        }
        else
        {
            _musicSource.Stop();
        }
    }
}
