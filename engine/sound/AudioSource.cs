namespace Nexo;

/// <summary>Plays sounds for a scene object; they end with it. Where there are no loudspeakers, they pass unheard.</summary>
public sealed class AudioSource : Component
{
    private Voice? _voice;

    /// <summary>What <see cref="Play"/> plays. A change does not touch what is playing.</summary>
    public AudioClip? Clip { get; set; }

    /// <summary>From 0 to 1.</summary>
    public float Volume
    {
        get;
        set
        {
            field = Math.Clamp(value, 0, 1);
            _voice?.Volume = field;
        }
    } = 1;

    /// <summary>How fast and high the clip sounds; 1 as recorded, 2 an octave above.</summary>
    public float Pitch
    {
        get;
        set
        {
            field = value;
            _voice?.Pitch = value;
        }
    } = 1;

    public bool Loop
    {
        get;
        set
        {
            field = value;
            _voice?.Loops = value;
        }
    }

    /// <summary>Whether the clip is on its way; not while it is paused, and never for sounds of <see cref="PlayOnce"/>.</summary>
    public bool IsPlaying => _voice is { HasEnded: false, IsPaused: false };

    /// <summary>Whether the clip has come to its end; not when it was stopped.</summary>
    public bool HasEnded => _voice is { HasEnded: true };

    /// <summary>Seconds into the clip.</summary>
    public float Position => (float)(_voice?.Position ?? 0);

    /// <summary>Plays the clip from its start.</summary>
    public void Play()
    {
        Stop();
        if (Clip != null && IsActive)
        {
            Clip.Prepare();
            _voice = new Voice(Clip, this) { Volume = Volume, Pitch = Pitch, Loops = Loop };
            AudioMixer.Start(_voice);
        }
    }

    public void Stop()
    {
        _voice?.Stop();
        _voice = null;
    }

    public void Pause() => _voice?.IsPaused = true;

    public void Resume() => _voice?.IsPaused = false;

    /// <summary>Plays a clip to its end beside all else, whatever this source does meanwhile.</summary>
    public void PlayOnce(AudioClip clip, float volume = 1)
    {
        if (IsActive)
        {
            clip.Prepare();
            AudioMixer.Start(new Voice(clip, this) { Volume = Math.Clamp(volume * Volume, 0, 1), Pitch = Pitch });
        }
    }

    protected override void OnDisabled()
    {
        Stop();
        AudioMixer.StopAll(this);
    }
}
