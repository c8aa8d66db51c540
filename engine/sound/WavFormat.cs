using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace Nexo;

/// <summary>The format of a WAV file and the position of its samples.</summary>
/// <param name="SampleSize">The size of one sample, in bytes.</param>
/// <param name="Start">The position of the first sample in the file, in bytes.</param>
/// <param name="FrameCount">The number of frames.</param>
internal readonly record struct WavFormat(int ChannelCount, int SampleRate, int SampleSize, bool IsFloat, long Start, long FrameCount)
{
    private const int Pcm = 1;
    private const int Float = 3;
    private const int Extensible = 0xFFFE;

    public static WavFormat Read(string name, Stream file)
    {
        using var reader = new BinaryReader(file, Encoding.ASCII, leaveOpen: true);
        try
        {
            return Read(reader)
                ?? throw new InvalidDataException($"The sound '{name}' is not a WAV file with integer or 32-bit float samples.");
        }
        catch (Exception e) when (e is EndOfStreamException or ArgumentOutOfRangeException)
        {
            // An invalid length can point beyond the largest position that a stream supports.
            throw new InvalidDataException($"The WAV header of the sound '{name}' is incomplete.", e);
        }
    }

    /// <summary>Converts bytes of the file to samples between -1 and 1.</summary>
    public void Decode(ReadOnlySpan<byte> bytes, Span<float> samples)
    {
        if (IsFloat)
        {
            MemoryMarshal.Cast<byte, float>(bytes).CopyTo(samples);
            return;
        }

        // Integers are divided by the largest magnitude of their type. Three bytes are read as the upper bytes of a 32-bit integer.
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
        // The length of the file is stored between the two tags.
        if (ReadTag(reader) != "RIFF" || reader.ReadUInt32() == 0 || ReadTag(reader) != "WAVE")
        {
            return null;
        }

        WavFormat? format = null;
        while (true)
        {
            var tag = ReadTag(reader);
            var length = reader.ReadUInt32();
            var start = reader.BaseStream.Position;
            if (tag == "data")
            {
                if (format == null)
                {
                    return null;
                }

                // After an interrupted recording, the stated length can exceed the end of the file.
                var available = Math.Min(length, reader.BaseStream.Length - start);
                var frameSize = format.Value.ChannelCount * format.Value.SampleSize;
                return format.Value with { Start = start, FrameCount = available / frameSize };
            }

            if (tag == "fmt ")
            {
                format = ReadFormat(reader);
                if (format == null)
                {
                    return null;
                }
            }

            // Chunks are padded to an even length.
            reader.BaseStream.Position = start + length + (length & 1);
        }
    }

    private static WavFormat? ReadFormat(BinaryReader reader)
    {
        int encoding = reader.ReadUInt16();
        int channelCount = reader.ReadUInt16();
        var sampleRate = reader.ReadInt32();
        // Skips the byte rate and the frame size.
        reader.BaseStream.Position += 6;
        var bitsPerSample = reader.ReadUInt16();
        if (encoding == Extensible)
        {
            // The actual encoding follows after the size of the extension, the valid bits and the channel mask.
            reader.BaseStream.Position += 8;
            encoding = reader.ReadUInt16();
        }

        var isSupported = encoding switch
        {
            Pcm => bitsPerSample is 8 or 16 or 24 or 32,
            Float => bitsPerSample == 32,
            _ => false,
        };
        if (!isSupported || channelCount == 0)
        {
            return null;
        }

        return new WavFormat(channelCount, sampleRate, bitsPerSample / 8, encoding == Float, Start: 0, FrameCount: 0);
    }

    private static string ReadTag(BinaryReader reader) => Encoding.ASCII.GetString(reader.ReadBytes(4));
}
