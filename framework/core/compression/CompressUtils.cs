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
    private const long MaxCompressionRatio = 1032;

    /// <summary>The gzip data of an empty text, because <see cref="GZipStream"/> writes no bytes for empty input.</summary>
    private static ReadOnlySpan<byte> EmptyGzip => [0x1F, 0x8B, 8, 0, 0, 0, 0, 0, 0, 0xFF, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0];

    public static string CompressGzip(string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        var lengthPrefix = new byte[sizeof(int)];
        BinaryPrimitives.WriteInt32LittleEndian(lengthPrefix, bytes.Length);

        using var compressed = new MemoryStream();
        compressed.Write(lengthPrefix);
        if (bytes.Length == 0)
        {
            compressed.Write(EmptyGzip);
        }

        using (var gzip = new GZipStream(compressed, CompressionMode.Compress, leaveOpen: true))
        {
            gzip.Write(bytes);
        }

        return Convert.ToBase64String(compressed.GetBuffer(), 0, (int)compressed.Length);
    }

    /// <exception cref="InvalidDataException">The text is damaged, or claims to be longer than possible.</exception>
    public static string DecompressGzip(string compressedText)
    {
        var compressed = Convert.FromBase64String(compressedText);
        var compressedLength = compressed.Length - sizeof(int);
        var length = BinaryPrimitives.ReadInt32LittleEndian(compressed);
        if (length < 0 || length > MaxCompressionRatio * compressedLength)
        {
            throw new InvalidDataException(
                $"Cannot decompress the text: {compressed.Length} bytes of compressed data cannot contain the specified {length} bytes.");
        }

        var bytes = new byte[length];
        using var gzip = new GZipStream(new MemoryStream(compressed, sizeof(int), compressedLength), CompressionMode.Decompress);
        gzip.ReadAtLeast(bytes, length, throwOnEndOfStream: false);

        // The checksum is verified only at the end of the stream.
        gzip.CopyTo(Stream.Null);
        return Encoding.UTF8.GetString(bytes);
    }
}
