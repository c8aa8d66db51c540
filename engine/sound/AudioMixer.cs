namespace Nexo;

/// <summary>Mixes everything that sounds into one stereo stream, which the host brings to the loudspeakers.</summary>
public static class AudioMixer
{
    public const int SampleRate = 48_000;

    /// <summary>Fills the buffer with the next samples, left and right in turn, from -1 to 1. Any one thread may call it; it never waits for the game.</summary>
    public static void Fill(Span<float> stereo) => stereo.Clear();
}
