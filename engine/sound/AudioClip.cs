namespace Nexo;

/// <summary>A recorded sound. Any number of sources may play it at the same time.</summary>
public abstract class AudioClip
{
    internal const int HighestSampleRate = 192_000;

    private const int LongestEffect = 2 << 20;

    private protected AudioClip(string name, int channels, int sampleRate, long length)
    {
        if (channels is < 1 or > 2 || sampleRate is < 1 or > HighestSampleRate)
        {
            throw new InvalidDataException($"Sound '{name}' has {channels} channels at {sampleRate} Hz; 1 or 2 at up to {HighestSampleRate} Hz can be played.");
        }

        Channels = channels;
        SampleRate = sampleRate;
        Length = length;
    }

    public int Channels { get; }

    public int SampleRate { get; }

    /// <summary>Number of frames; a frame holds one sample for each channel.</summary>
    public long Length { get; }

    public float Seconds => (float)Length / SampleRate;

    /// <summary>The sound of a WAV file: effects are kept in memory, long pieces from when they are first played.</summary>
    public static AudioClip Load(string path) =>
        new FileInfo(path).Length > LongestEffect ? new LongClip(path) : FromWav(Path.GetFileNameWithoutExtension(path), WholeFile.ReadBytes(path));

    /// <summary>A sound from samples between -1 and 1, the channels in turn.</summary>
    public static AudioClip FromSamples(string name, float[] samples, int channels = 1, int sampleRate = AudioMixer.SampleRate) =>
        new DecodedClip(name, samples, channels, sampleRate);

    /// <summary>A sound from the content of a WAV file, kept in memory as samples.</summary>
    public static AudioClip FromWav(string name, byte[] file)
    {
        var format = WavFormat.Read(name, new MemoryStream(file));
        var samples = new float[format.Length * format.Channels];
        format.Decode(file.AsSpan((int)format.Start, samples.Length * format.SampleSize), samples);
        return new DecodedClip(name, samples, format.Channels, format.SampleRate);
    }

    /// <summary>Whether it lies in memory; until then a voice waits.</summary>
    internal virtual bool IsReady => true;

    /// <summary>Called by whoever wants to play it.</summary>
    internal virtual void Prepare()
    {
    }

    /// <summary>Copies frames as left and right samples. Only the mixer calls it, for one voice at a time.</summary>
    internal abstract void Read(long frame, Span<float> stereo);

    private protected static void Spread(ReadOnlySpan<float> samples, int channels, Span<float> stereo)
    {
        if (channels == 2)
        {
            samples.CopyTo(stereo);
            return;
        }

        for (var i = 0; i < samples.Length; i++)
        {
            stereo[2 * i] = stereo[(2 * i) + 1] = samples[i];
        }
    }
}

internal sealed class DecodedClip(string name, float[] samples, int channels, int sampleRate)
    : AudioClip(name, channels, sampleRate, samples.Length / Math.Max(1, channels))
{
    internal override void Read(long frame, Span<float> stereo) =>
        Spread(samples.AsSpan((int)frame * Channels, stereo.Length / 2 * Channels), Channels, stereo);
}
