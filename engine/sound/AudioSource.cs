namespace Nexo;

/// <summary>Plays sounds for a scene object, until the object is disabled. Without an audio device, the sounds advance silently.</summary>
public sealed class AudioSource : Component
{
    private Voice? _voice;

    /// <summary>The clip that <see cref="Play"/> starts. A new clip does not affect a sound that is already playing.</summary>
    public AudioClip? Clip { get; set; }

    /// <summary>The volume, from 0 to 1.</summary>
    public float Volume
    {
        get;
        set
        {
            field = Math.Clamp(value, 0, 1);
            _voice?.Volume = field;
        }
    } = 1;

    /// <summary>The playback speed, which also changes the pitch. 1 is normal, 2 is an octave higher.</summary>
    public float Pitch
    {
        get;
        set
        {
            field = value;
            _voice?.Pitch = value;
        }
    } = 1;

    public bool IsLooping
    {
        get;
        set
        {
            field = value;
            _voice?.IsLooping = value;
        }
    }

    /// <summary>Whether the clip is playing and not paused. Sounds that were started with <see cref="PlayOnce"/> are ignored.</summary>
    public bool IsPlaying => _voice is { HasEnded: false, IsPaused: false };

    /// <summary>Whether the clip has reached its end. False if it was stopped.</summary>
    public bool HasEnded => _voice is { HasEnded: true };

    /// <summary>The playback position, in seconds.</summary>
    public float Position => (float)(_voice?.Position ?? 0);

    /// <summary>Plays the clip from the start.</summary>
    public void Play()
    {
        Stop();
        if (Clip != null && IsActive)
        {
            Clip.StartLoading();
            _voice = new Voice(Clip, this) { Volume = Volume, Pitch = Pitch, IsLooping = IsLooping };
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

    /// <summary>Plays a clip once, in addition to other sounds. <see cref="Stop"/> and <see cref="Pause"/> do not affect it.</summary>
    public void PlayOnce(AudioClip clip, float volume = 1)
    {
        if (IsActive)
        {
            clip.StartLoading();
            AudioMixer.Start(new Voice(clip, this) { Volume = Math.Clamp(volume * Volume, 0, 1), Pitch = Pitch });
        }
    }

    protected override void OnDisabled()
    {
        Stop();
        AudioMixer.StopAll(this);
    }
}
