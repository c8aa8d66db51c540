using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;

namespace Vrelworks.Framework.Core.Compression;

/// <summary>Texts packed with gzip and written as Base64, with the number of their bytes in front.</summary>
public static class CompressUtils
{
    /// <summary>Nothing packs better than this, so whoever promises more lies.</summary>
    private const long HighestRatio = 1032;

    /// <summary>A header, no text, and a checksum of nothing. The library writes no byte at all for an empty text.</summary>
    private static ReadOnlySpan<byte> EmptyGzip => [0x1F, 0x8B, 8, 0, 0, 0, 0, 0, 0, 0xFF, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0];

    public static string CompressGzip(string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        using var packed = new MemoryStream();
        var length = new byte[sizeof(int)];
        BinaryPrimitives.WriteInt32LittleEndian(length, bytes.Length);
        packed.Write(length);
        if (bytes.Length == 0)
        {
            packed.Write(EmptyGzip);
        }

        using (var gzip = new GZipStream(packed, CompressionMode.Compress, leaveOpen: true))
        {
            gzip.Write(bytes);
        }

        return Convert.ToBase64String(packed.GetBuffer(), 0, (int)packed.Length);
    }

    /// <exception cref="InvalidDataException">The text promises more than can be in it, or was damaged.</exception>
    public static string DecompressGzip(string compressedText)
    {
        var packed = Convert.FromBase64String(compressedText);
        var length = BinaryPrimitives.ReadInt32LittleEndian(packed);
        if (length < 0 || length > HighestRatio * (packed.Length - sizeof(int)))
        {
            throw new InvalidDataException($"{packed.Length} bytes cannot hold a text of {length}.");
        }

        var bytes = new byte[length];
        using var gzip = new GZipStream(new MemoryStream(packed, sizeof(int), packed.Length - sizeof(int)), CompressionMode.Decompress);
        gzip.ReadAtLeast(bytes, length, throwOnEndOfStream: false);

        // The checksum stands at the end.
        gzip.CopyTo(Stream.Null);
        return Encoding.UTF8.GetString(bytes);
    }
}
