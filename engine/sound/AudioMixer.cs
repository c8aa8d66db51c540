namespace Nexo;

/// <summary>Mixes everything that sounds into one stereo stream, which the host brings to the loudspeakers.</summary>
public static class AudioMixer
{
    public const int SampleRate = 48_000;

    /// <summary>Frames that are mixed at once.</summary>
    internal const int BlockLength = 256;

    /// <summary>After so many seconds without a call the loudspeakers count as gone, and sounds pass unheard.</summary>
    private const float Patience = 0.5f;

    private static readonly Lock Gate = new();
    private static readonly List<Voice> Voices = new(64);
    private static Limiter _limiter = new();
    private static float _sinceFilled = float.PositiveInfinity;

    static AudioMixer() => ProcessState.OnReset(Reset);

    /// <summary>
    /// Fills the buffer with the next samples, left and right in turn, from -1 to 1. Any thread may call it; it does not
    /// allocate, and what is paused is silent.
    /// </summary>
    public static void Fill(Span<float> stereo)
    {
        stereo.Clear();
        lock (Gate)
        {
            _sinceFilled = 0;
            while (stereo.Length > 0)
            {
                var block = stereo[..Math.Min(stereo.Length, 2 * BlockLength)];
                for (var i = 0; i < Voices.Count; i++)
                {
                    Voices[i].Mix(block);
                }

                _limiter.Apply(block);
                stereo = stereo[block.Length..];
            }

            Voices.RemoveAll(static v => v.HasEnded);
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

    /// <summary>Lets sounds pass with the time of their stage where no loudspeaker takes them.</summary>
    internal static void Advance(float seconds)
    {
        lock (Gate)
        {
            _sinceFilled += seconds;
            if (_sinceFilled > Patience && Voices.Count > 0)
            {
                for (var i = 0; i < Voices.Count; i++)
                {
                    if (Voices[i].Stage == Stage.Current)
                    {
                        Voices[i].Skip(seconds);
                    }
                }

                Voices.RemoveAll(static v => v.HasEnded);
            }
        }
    }

    private static void Reset()
    {
        lock (Gate)
        {
            Voices.Clear();
            _limiter = new Limiter();
            _sinceFilled = float.PositiveInfinity;
        }
    }
}
