using System.Runtime.InteropServices;

namespace Nexo;

/// <summary>Compresses pixels with run-length encoding.</summary>
/// <remarks>
/// Sprites contain many empty and plain areas, so this reduces the file size to about a quarter. Unlike general algorithms, it decompresses
/// as fast as memory is copied. The data consists of blocks that start with a number of pixels. If the highest bit of the number is set,
/// one pixel follows that is repeated. Otherwise, that many pixels follow.
/// </remarks>
internal static class PixelCodec
{
    private const uint RepeatFlag = 1u << 31;
    private const int MinRunLength = 8;

    public static byte[] Pack(ReadOnlySpan<byte> bytes)
    {
        var pixels = MemoryMarshal.Cast<byte, uint>(bytes);
        var packed = new List<uint>(pixels.Length / 2);
        var position = 0;
        while (position < pixels.Length)
        {
            var runLength = GetRunLength(pixels[position..]);
            if (runLength >= MinRunLength)
            {
                packed.Add(RepeatFlag | (uint)runLength);
                packed.Add(pixels[position]);
                position += runLength;
                continue;
            }

            // All pixels up to the next long run are stored uncompressed.
            var start = position;
            do
            {
                position += runLength;

                // The end of the image ends the block like a long run.
                runLength = position < pixels.Length ? GetRunLength(pixels[position..]) : MinRunLength;
            }
            while (runLength < MinRunLength);
            packed.Add((uint)(position - start));
            packed.AddRange(pixels[start..position]);
        }

        return MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(packed)).ToArray();
    }

    public static byte[] Unpack(ReadOnlySpan<byte> bytes, int pixelCount)
    {
        var packed = MemoryMarshal.Cast<byte, uint>(bytes);
        var result = GC.AllocateUninitializedArray<byte>(pixelCount * sizeof(uint));
        var pixels = MemoryMarshal.Cast<byte, uint>(result.AsSpan());
        while (!pixels.IsEmpty)
        {
            var blockHeader = packed[0];
            packed = packed[1..];
            var count = (int)(blockHeader & ~RepeatFlag);
            var isRepeatedPixel = (blockHeader & RepeatFlag) != 0;
            if (isRepeatedPixel)
            {
                pixels[..count].Fill(packed[0]);
                packed = packed[1..];
            }
            else
            {
                packed[..count].CopyTo(pixels);
                packed = packed[count..];
            }

            pixels = pixels[count..];
        }

        return result;
    }

    private static int GetRunLength(ReadOnlySpan<uint> pixels)
    {
        var end = pixels.IndexOfAnyExcept(pixels[0]);
        return end < 0 ? pixels.Length : end;
    }
}
