using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Audio;

public sealed class AudioTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly AudioProvider _audio = new();

    public AudioTests() => ServiceLocator.Instance.LoadServices(new()
    {
        [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
        [typeof(IMusicAudio)] = _audio,
    });

    private static List<AudioSource> Effects => SceneObject.Find("AudioPlayer")!.GetAllInChildren<AudioSource>();

    private static AudioSource Music => SceneObject.Find("MusicPlayer")!.Get<AudioSource>()!;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void EffectsAreShortAndTheMusicIsLong()
    {
        var data = new AudioData();
        Assert.All(Resources.FindFiles("sound/effects/"), path => Assert.InRange(Resources.LoadSound(path)!.Seconds, 0.04f, 4));
        Assert.NotNull(data.GetEffectClip("uitap"));
        Assert.InRange(data.GetMusic(Vrelworks.Framework.Services.AudioService.Music.Game)?.Seconds ?? 0, 40, 300);
        Assert.Null(data.GetEffectClip("unknown effect"));
    }

    [Fact]
    public void AFrequentEffectHasSeveralVariants()
    {
        var data = new AudioData();

        // Each call chooses a variant at random.
        Assert.True(Enumerable.Range(0, 40).Select(_ => data.GetEffectClip("cropharvested")).Distinct().Count() > 1);
    }

    [Fact]
    public void SwitchingEffectsOffSilencesNewOnesAndIsRemembered()
    {
        _audio.PlayEffect("uitap", volume: 1, pitch: 1, isLoop: false);
        Assert.True(GetNextPeakLevel() > 0.01f);

        _audio.ToggleAudio();

        // The first effect ends during this time.
        GetNextPeakLevel(seconds: 2);
        _audio.PlayEffect("uitap", volume: 1, pitch: 1, isLoop: false);
        Assert.Equal(0, GetNextPeakLevel());

        var audioAfterRestart = new AudioProvider();
        audioAfterRestart.Start();
        Assert.True(audioAfterRestart.IsMuted());
        Assert.False(audioAfterRestart.IsMusicMuted());
    }

    [Fact]
    public void ManySimultaneousEffectsAreNotTooLoud()
    {
        for (var i = 0; i < 50; i++)
        {
            _audio.PlayEffect("cropharvested", volume: 1, pitch: 1, isLoop: false);
        }

        Assert.InRange(GetNextPeakLevel(), 0.1f, 0.5f);
    }

    /// <summary>An effect is ignored only if the same effect has begun less than 0.045 seconds before.</summary>
    [Fact]
    public void AnEffectCanBePlayedAgainBeforeItEnds()
    {
        _audio.PlayEffect("cropharvested", volume: 1, pitch: 1, isLoop: false);
        GetNextPeakLevel(seconds: 0.2f);
        _host.Run(0.1);
        _audio.PlayEffect("cropharvested", volume: 1, pitch: 1, isLoop: false);

        // The first effect has ended after another 0.4 seconds, so the second one must be audible.
        GetNextPeakLevel(seconds: 0.4f);
        Assert.True(GetNextPeakLevel(seconds: 0.02f) > 0);
    }

    [Fact]
    public void MusicStopsImmediatelyAndRestartsFromTheBeginning()
    {
        _audio.PlayMusic(volume: 1, pitch: 1);
        _host.Run(3);
        Assert.InRange(Music.Position, 2.5f, 3.5f);

        GameServices.GetDB().SetBool(AudioProvider.MUSIC_ENABLED, false, flush: false);
        Assert.False(Music.IsPlaying);

        // Music cannot be started while it is switched off.
        _audio.PlayMusic(volume: 1, pitch: 1);
        Assert.False(Music.IsPlaying);

        _audio.ToggleMusic();
        Assert.True(Music.IsPlaying);
        Assert.Equal(0, Music.Position);
    }

    /// <summary>If the music started with birdsong, the player would think that the switch does not work.</summary>
    [Fact]
    public void MusicStartsWithAVerseWheneverItIsSwitchedOn()
    {
        var verses = Resources.FindFiles("sound/music/verse").Select(static path => Resources.LoadSound(path)!.FrameCount).ToArray();
        _audio.PlayMusic(volume: 1, pitch: 1);
        _audio.ToggleMusic();
        _audio.ToggleMusic();
        Assert.Contains(Music.Clip!.FrameCount, verses);
    }

    [Fact]
    public void MusicAlternatesBetweenVersesAndNatureSounds()
    {
        _audio.PlayMusic(volume: 1, pitch: 1);
        var clips = new List<AudioClip?>();
        for (var i = 0; i < 150; i++)
        {
            _host.Run(1);
            clips.Add(Music.Clip);
        }

        // In two and a half minutes, at least two verses with nature sounds in between have been played.
        Assert.InRange(clips.Distinct().Count(), 3, 5);
        Assert.True(Music.IsPlaying);
    }

    [Fact]
    public void EffectsWithDifferentPitchesUseSeparateSources()
    {
        _audio.PlayEffect("levelup", volume: 1, pitch: 1.5f, isLoop: false);
        _audio.PlayEffect("levelup", volume: 1, pitch: 0.5f, isLoop: false);

        // Only the first source, which plays effects at their normal pitch, and one for each pitch exist.
        Assert.Equal(3, Effects.Count);

        // The sources are used again when they are free.
        _host.Run(10);
        _audio.PlayEffect("levelup", volume: 1, pitch: 1.5f, isLoop: false);
        Assert.Equal(3, Effects.Count);
    }

    [Fact]
    public void OnlyLoopingEffectsCanBePaused()
    {
        _audio.PlayEffect("play", volume: 1, pitch: 1, isLoop: true);
        _audio.PlayEffect("uitap", volume: 1, pitch: 2, isLoop: false);
        _audio.PauseLoopingSounds();

        // The first source plays only effects at their normal pitch.
        Assert.Equal([false, false, true], Effects.Select(static source => source.IsPlaying));

        // The paused effect keeps its source.
        _audio.PlayEffect("uitap", volume: 1, pitch: 2, isLoop: false);
        _audio.UnpauseLoopingSounds();
        Assert.Equal([false, true, true, true], Effects.Select(static source => source.IsPlaying));
    }

    [Fact]
    public void LoopingEffectsContinueWhenEffectsAreSwitchedOnAgainUnlessTheyWereStopped()
    {
        _audio.PlayEffect("play", volume: 1, pitch: 1, isLoop: true);
        _audio.ToggleAudio();
        Assert.False(IsLoopPlaying());
        _audio.ToggleAudio();
        Assert.True(IsLoopPlaying());

        _audio.StopEffect("play");
        _audio.ToggleAudio();
        _audio.ToggleAudio();
        Assert.False(IsLoopPlaying());

        static bool IsLoopPlaying() => Effects.Exists(static source => source is { IsPlaying: true, IsLooping: true });
    }

    /// <summary>Mixes the next part of the sound and returns its loudest sample.</summary>
    private static float GetNextPeakLevel(float seconds = 0.2f)
    {
        var samples = new float[2 * (int)(seconds * AudioMixer.SampleRate)];
        AudioMixer.Fill(samples);
        return samples.Max(Math.Abs);
    }
}
