using System.Buffers.Binary;
using System.Text;

namespace Bake;

/// <summary>Normalises the loudness of sounds and writes them to WAV files.</summary>
internal static class Mastering
{
    private const float HighestPeak = 0.85f;

    /// <summary>
    /// Normalises the loudness of the loudest tenth of a second, without exceeding the maximum peak, and removes the silence at the end.
    /// </summary>
    public static float[] Finish(float[] samples, float level)
    {
        var loudness = Loudness(samples);
        var peak = samples.Max(Math.Abs);
        if (loudness <= 0)
        {
            return samples;
        }

        var gain = Math.Min(0.22f * level / loudness, HighestPeak / peak);
        var end = samples.Length;
        while (end > 1 && Math.Abs(samples[end - 1] * gain) < 0.0005f)
        {
            end--;
        }

        return [.. samples.Take(end).Select(s => s * gain)];
    }

    /// <summary>Returns the root mean square (RMS) amplitude of all samples.</summary>
    public static float Power(float[] samples) => (float)Math.Sqrt(samples.Sum(static s => (double)s * s) / samples.Length);

    /// <summary>Returns the root mean square (RMS) amplitude of the loudest tenth of a second.</summary>
    public static float Loudness(float[] samples)
    {
        var window = Math.Min(samples.Length, Voices.SampleRate / 10);
        double sum = 0, most = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            sum += samples[i] * samples[i];
            if (i >= window)
            {
                sum -= samples[i - window] * samples[i - window];
            }

            most = Math.Max(most, sum);
        }

        return (float)Math.Sqrt(most / Math.Max(1, window));
    }

    /// <summary>
    /// Writes a WAV file at half the sample rate. This halves the file size, and music has no frequencies high enough to suffer.
    /// </summary>
    public static void WriteSoft(Stream file, int channels, float[] samples)
    {
        var half = new float[samples.Length / 2 / channels * channels];
        for (var i = 0; i < half.Length; i++)
        {
            var at = (2 * (i / channels) * channels) + (i % channels);
            half[i] = (samples[at] + samples[at + channels]) / 2;
        }

        Write(file, channels, half, Voices.SampleRate / 2);
    }

    /// <summary>Writes a WAV file with 16-bit samples. The samples of several channels are interleaved.</summary>
    public static void Write(Stream file, int channels, float[] samples, int sampleRate = Voices.SampleRate)
    {
        var bytes = new byte[44 + (samples.Length * 2)];
        Encoding.ASCII.GetBytes("RIFF\0\0\0\0WAVEfmt ", bytes);
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(4), bytes.Length - 8);
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(16), 16);
        BinaryPrimitives.WriteInt16LittleEndian(bytes.AsSpan(20), 1);
        BinaryPrimitives.WriteInt16LittleEndian(bytes.AsSpan(22), (short)channels);
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(24), sampleRate);
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(28), sampleRate * channels * 2);
        BinaryPrimitives.WriteInt16LittleEndian(bytes.AsSpan(32), (short)(channels * 2));
        BinaryPrimitives.WriteInt16LittleEndian(bytes.AsSpan(34), 16);
        Encoding.ASCII.GetBytes("data", bytes.AsSpan(36));
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(40), samples.Length * 2);
        for (var i = 0; i < samples.Length; i++)
        {
            BinaryPrimitives.WriteInt16LittleEndian(bytes.AsSpan(44 + (2 * i)), (short)Math.Round(Math.Clamp(samples[i], -1, 1) * 32767));
        }

        file.Write(bytes);
    }
}
