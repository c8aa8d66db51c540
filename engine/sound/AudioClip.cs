namespace Nexo;

/// <summary>A recorded sound. Any number of sources can play it at the same time.</summary>
public abstract class AudioClip
{
    internal const int MaxSampleRate = 192_000;

    private const int MaxPreloadedFileSize = 2 << 20;

    private protected AudioClip(string name, int channelCount, int sampleRate, long frameCount)
    {
        if (channelCount is < 1 or > 2 || sampleRate is < 1 or > MaxSampleRate)
        {
            throw new InvalidDataException(
                $"Cannot play the sound '{name}' with {channelCount} channels at {sampleRate} Hz. "
                + $"Use 1 or 2 channels at up to {MaxSampleRate} Hz.");
        }

        ChannelCount = channelCount;
        SampleRate = sampleRate;
        FrameCount = frameCount;
    }

    public int ChannelCount { get; }

    public int SampleRate { get; }

    /// <summary>The number of frames. A frame contains one sample per channel.</summary>
    public long FrameCount { get; }

    public float Seconds => (float)FrameCount / SampleRate;

    /// <summary>Loads a WAV file. The samples of a large file are not read until it is first played.</summary>
    public static AudioClip Load(string path)
    {
        if (new FileInfo(path).Length > MaxPreloadedFileSize)
        {
            return new LongClip(path);
        }

        return FromWav(Path.GetFileNameWithoutExtension(path), AtomicFile.ReadBytes(path));
    }

    /// <summary>Creates a clip from samples between -1 and 1, with the channels interleaved.</summary>
    public static AudioClip FromSamples(string name, float[] samples, int channelCount = 1, int sampleRate = AudioMixer.SampleRate) =>
        new DecodedClip(name, samples, channelCount, sampleRate);

    /// <summary>Creates a clip from the content of a WAV file.</summary>
    public static AudioClip FromWav(string name, byte[] file)
    {
        var format = WavFormat.Read(name, new MemoryStream(file));
        var samples = new float[format.FrameCount * format.ChannelCount];
        var bytes = file.AsSpan((int)format.Start, samples.Length * format.SampleSize);
        format.Decode(bytes, samples);
        return new DecodedClip(name, samples, format.ChannelCount, format.SampleRate);
    }

    /// <summary>Whether the clip has finished loading. Playback starts only then.</summary>
    internal virtual bool IsLoaded => true;

    /// <summary>Starts loading the clip. Called before each playback.</summary>
    internal virtual void StartLoading()
    {
    }

    /// <summary>Copies frames as interleaved left and right samples. Called only by the mixer, for one voice at a time.</summary>
    internal abstract void Read(long firstFrame, Span<float> stereo);

    private protected static void ToStereo(ReadOnlySpan<float> samples, int channelCount, Span<float> stereo)
    {
        if (channelCount == 2)
        {
            samples.CopyTo(stereo);
            return;
        }

        // The same samples are played on both sides.
        for (var i = 0; i < samples.Length; i++)
        {
            stereo[2 * i] = samples[i];
            stereo[(2 * i) + 1] = samples[i];
        }
    }
}

internal sealed class DecodedClip(string name, float[] samples, int channels, int sampleRate)
    : AudioClip(name, channels, sampleRate, samples.Length / Math.Max(1, channels))
{
    internal override void Read(long firstFrame, Span<float> stereo)
    {
        var frames = stereo.Length / 2;
        ToStereo(samples.AsSpan((int)firstFrame * ChannelCount, frames * ChannelCount), ChannelCount, stereo);
    }
}
