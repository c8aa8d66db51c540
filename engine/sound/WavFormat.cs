using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace Nexo;

/// <summary>How and where the samples lie in a WAV file.</summary>
/// <param name="SampleSize">Bytes of one sample.</param>
/// <param name="Start">Where the samples begin in the file.</param>
/// <param name="Length">Number of frames.</param>
internal readonly record struct WavFormat(int Channels, int SampleRate, int SampleSize, bool IsFloat, long Start, long Length)
{
    private const int Pcm = 1;
    private const int Float = 3;
    private const int Extensible = 0xFFFE;

    public static WavFormat Read(string name, Stream file)
    {
        using var reader = new BinaryReader(file, Encoding.ASCII, leaveOpen: true);
        try
        {
            return Read(reader) ?? throw new InvalidDataException($"Sound '{name}' is no WAV file of whole numbers or 32-bit fractions.");
        }
        catch (Exception e) when (e is EndOfStreamException or ArgumentOutOfRangeException)
        {
            throw new InvalidDataException($"Sound '{name}' is cut off within its head.");
        }
    }

    /// <summary>Turns bytes of the file into samples between -1 and 1.</summary>
    public void Decode(ReadOnlySpan<byte> bytes, Span<float> samples)
    {
        if (IsFloat)
        {
            MemoryMarshal.Cast<byte, float>(bytes).CopyTo(samples);
            return;
        }

        for (var i = 0; i < samples.Length; i++)
        {
            samples[i] = SampleSize switch
            {
                1 => (bytes[i] - 128) / 128f,
                2 => BinaryPrimitives.ReadInt16LittleEndian(bytes[(2 * i)..]) / 32768f,
                3 => ((bytes[3 * i] << 8) | (bytes[(3 * i) + 1] << 16) | (bytes[(3 * i) + 2] << 24)) / 2147483648f,
                _ => BinaryPrimitives.ReadInt32LittleEndian(bytes[(4 * i)..]) / 2147483648f,
            };
        }
    }

    private static WavFormat? Read(BinaryReader reader)
    {
        if (Tag(reader) != "RIFF" || reader.ReadUInt32() == 0 || Tag(reader) != "WAVE")
        {
            return null;
        }

        WavFormat? format = null;
        while (true)
        {
            var tag = Tag(reader);
            var length = reader.ReadUInt32();
            var start = reader.BaseStream.Position;
            if (tag == "data")
            {
                // A recorder that was interrupted leaves a length beyond the end.
                var present = Math.Min(length, reader.BaseStream.Length - start);
                return format is { } found ? found with { Start = start, Length = present / (found.Channels * found.SampleSize) } : null;
            }

            if (tag == "fmt " && (format = ReadFormat(reader)) == null)
            {
                return null;
            }

            reader.BaseStream.Position = start + length + (length & 1);
        }
    }

    private static WavFormat? ReadFormat(BinaryReader reader)
    {
        int kind = reader.ReadUInt16();
        int channels = reader.ReadUInt16();
        var sampleRate = reader.ReadInt32();
        reader.BaseStream.Position += 6;
        var bits = reader.ReadUInt16();
        if (kind == Extensible)
        {
            reader.BaseStream.Position += 8;
            kind = reader.ReadUInt16();
        }

        var isKnown = kind == Float ? bits == 32 : kind == Pcm && bits is 8 or 16 or 24 or 32;
        return isKnown && channels > 0 ? new WavFormat(channels, sampleRate, bits / 8, kind == Float, 0, 0) : null;
    }

    private static string Tag(BinaryReader reader) => Encoding.ASCII.GetString(reader.ReadBytes(4));
}
