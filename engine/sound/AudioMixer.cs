namespace Nexo;

/// <summary>Mixes all sounds into one stereo stream, which the host plays.</summary>
public static class AudioMixer
{
    public const int SampleRate = 48_000;

    /// <summary>The number of samples in an audio frame: one for the left and one for the right channel.</summary>
    internal const int ChannelCount = 2;

    /// <summary>The number of audio frames that are mixed at a time.</summary>
    internal const int FramesPerBlock = 256;

    /// <summary>The time without a call to <see cref="Fill"/> after which the audio device is considered missing, in seconds.</summary>
    private const float DeviceTimeout = 0.5f;

    private static readonly Lock Gate = new();
    private static readonly List<Voice> Voices = new(64);
    private static AudioLimiter _limiter = new();
    private static float _secondsSinceFill = float.PositiveInfinity;

    static AudioMixer() => StaticState.OnReset(Reset);

    /// <summary>
    /// Fills the buffer with the next samples, from -1 to 1, with left and right interleaved. Can be called from any thread.
    /// </summary>
    /// <remarks>Does not allocate memory. Paused sounds are silent.</remarks>
    public static void Fill(Span<float> stereo)
    {
        stereo.Clear();
        lock (Gate)
        {
            _secondsSinceFill = 0;
            while (stereo.Length > 0)
            {
                var block = stereo[..Math.Min(stereo.Length, ChannelCount * FramesPerBlock)];
                foreach (var voice in Voices)
                {
                    voice.Mix(block);
                }

                _limiter.Apply(block);
                stereo = stereo[block.Length..];
            }

            Voices.RemoveAll(static voice => voice.HasEnded);
        }
    }

    internal static void Start(Voice voice)
    {
        lock (Gate)
        {
            Voices.Add(voice);
        }
    }

    internal static void StopAll(AudioSource source)
    {
        lock (Gate)
        {
            foreach (var voice in Voices)
            {
                if (voice.Source == source)
                {
                    voice.Stop();
                }
            }
        }
    }

    /// <summary>If there is no audio device, advances the sounds of the game or overlay that is running, without playing them.</summary>
    internal static void Advance(float seconds)
    {
        lock (Gate)
        {
            _secondsSinceFill += seconds;
            if (_secondsSinceFill <= DeviceTimeout)
            {
                return;
            }

            foreach (var voice in Voices)
            {
                // Closing an overlay stops its sounds, but its stage never becomes the current one again.
                if (voice.Stage == Stage.Current || voice.IsStopped)
                {
                    voice.Skip(seconds);
                }
            }

            Voices.RemoveAll(static voice => voice.HasEnded);
        }
    }

    private static void Reset()
    {
        lock (Gate)
        {
            Voices.Clear();
            _limiter = new AudioLimiter();
            _secondsSinceFill = float.PositiveInfinity;
        }
    }
}
