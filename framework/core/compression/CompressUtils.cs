using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;

namespace Vrelworks.Framework.Core.Compression;

/// <summary>
/// Compresses text with gzip and encodes the result as Base64. The compressed data is preceded by the length of the text in bytes.
/// </summary>
public static class CompressUtils
{
    /// <summary>The highest compression ratio that gzip can reach. A text that claims a higher one is invalid.</summary>
    private const long HighestRatio = 1032;

    /// <summary>The gzip data of an empty text, because <see cref="GZipStream"/> writes no bytes for empty input.</summary>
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

    /// <exception cref="InvalidDataException">The text is damaged, or claims to be longer than possible.</exception>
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

        // The checksum is verified only at the end of the stream.
        gzip.CopyTo(Stream.Null);
        return Encoding.UTF8.GetString(bytes);
    }
}
