using System.Text;

namespace Bake;

/// <summary>Normalises the loudness of sounds and writes them to WAV files.</summary>
internal static class Mastering
{
    private const float MaxPeak = 0.85f;

    /// <summary>The RMS amplitude of a sound whose recipe contains "level 1". Other levels are relative to it.</summary>
    private const float FullLoudness = 0.22f;
    private const float SilenceThreshold = 0.0005f;

    /// <summary>
    /// Changes the volume of a sound so that its loudest moment has the given level. Limits the peak amplitude, and removes the silence at
    /// the end.
    /// </summary>
    public static float[] Normalize(float[] samples, float level)
    {
        var loudness = GetLoudness(samples);
        if (loudness <= 0)
        {
            return samples;
        }

        var peak = samples.Max(Math.Abs);
        var gain = Math.Min(FullLoudness * level / loudness, MaxPeak / peak);
        var length = samples.Length;
        while (length > 1 && Math.Abs(samples[length - 1] * gain) < SilenceThreshold)
        {
            length--;
        }

        return [.. samples.Take(length).Select(sample => sample * gain)];
    }

    /// <summary>Returns the root mean square (RMS) amplitude of all samples.</summary>
    public static float GetRms(float[] samples) => (float)Math.Sqrt(samples.Sum(static sample => (double)sample * sample) / samples.Length);

    /// <summary>Returns the root mean square (RMS) amplitude of the loudest tenth of a second.</summary>
    public static float GetLoudness(float[] samples)
    {
        var windowLength = Math.Min(samples.Length, Voices.SampleRate / 10);
        var windowSum = 0.0;
        var maxSum = 0.0;
        for (var i = 0; i < samples.Length; i++)
        {
            windowSum += samples[i] * samples[i];
            if (i >= windowLength)
            {
                var leavingSample = samples[i - windowLength];
                windowSum -= leavingSample * leavingSample;
            }

            maxSum = Math.Max(maxSum, windowSum);
        }

        return (float)Math.Sqrt(maxSum / Math.Max(1, windowLength));
    }

    /// <summary>
    /// Writes a WAV file at half the sample rate. This halves the file size, and the game's music hardly contains the high frequencies that
    /// are lost.
    /// </summary>
    public static void WriteHalfRateWav(Stream file, int channelCount, float[] samples)
    {
        var frameCount = samples.Length / channelCount / 2;
        var halfRateSamples = new float[frameCount * channelCount];
        for (var i = 0; i < halfRateSamples.Length; i++)
        {
            // Each sample is the average of two samples of the same channel.
            var frame = i / channelCount;
            var channel = i % channelCount;
            var firstIndex = (2 * frame * channelCount) + channel;
            halfRateSamples[i] = (samples[firstIndex] + samples[firstIndex + channelCount]) / 2;
        }

        WriteWav(file, channelCount, halfRateSamples, Voices.SampleRate / 2);
    }

    /// <summary>Writes a WAV file with 16-bit samples. The samples of several channels are interleaved.</summary>
    public static void WriteWav(Stream file, int channelCount, float[] samples, int sampleRate = Voices.SampleRate)
    {
        const int HeaderLength = 44;
        const int BytesPerSample = 2;
        const int FormatSectionLength = 16;
        const short UncompressedFormat = 1;
        var dataLength = samples.Length * BytesPerSample;
        using var writer = new BinaryWriter(file, Encoding.ASCII, leaveOpen: true);
        writer.Write("RIFF"u8);
        writer.Write(HeaderLength - 8 + dataLength); // The length of the file after this number.
        writer.Write("WAVEfmt "u8);
        writer.Write(FormatSectionLength);
        writer.Write(UncompressedFormat);
        writer.Write((short)channelCount);
        writer.Write(sampleRate);
        writer.Write(sampleRate * channelCount * BytesPerSample);
        writer.Write((short)(channelCount * BytesPerSample));
        writer.Write((short)(8 * BytesPerSample));
        writer.Write("data"u8);
        writer.Write(dataLength);
        foreach (var sample in samples)
        {
            writer.Write((short)Math.Round(Math.Clamp(sample, -1, 1) * short.MaxValue));
        }
    }
}
