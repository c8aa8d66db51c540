using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;

namespace Vrelworks.Framework.Core.Compression;

/// <summary>
/// Compresses text with gzip and encodes the result as Base64. The compressed data is preceded by the length of the text in bytes.
/// </summary>
public static class CompressUtils
{
    /// <summary>The highest compression ratio that gzip can reach. Data that claims to have a higher ratio is rejected.</summary>
    private const long MaxCompressionRatio = 1032;

    /// <summary>The gzip data of an empty string.</summary>
    private static ReadOnlySpan<byte> EmptyGzip => [0x1F, 0x8B, 8, 0, 0, 0, 0, 0, 0, 0xFF, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0];

    public static string CompressGzip(string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);

        // The compressed data begins with the length of the text in bytes.
        var lengthPrefix = new byte[sizeof(int)];
        BinaryPrimitives.WriteInt32LittleEndian(lengthPrefix, bytes.Length);

        using var compressedStream = new MemoryStream();
        compressedStream.Write(lengthPrefix);
        if (bytes.Length == 0)
        {
            // GZipStream writes nothing for empty input.
            compressedStream.Write(EmptyGzip);
        }

        using (var gzip = new GZipStream(compressedStream, CompressionMode.Compress, leaveOpen: true))
        {
            gzip.Write(bytes);
        }

        return Convert.ToBase64String(compressedStream.GetBuffer(), 0, (int)compressedStream.Length);
    }

    /// <remarks>If the data contains fewer bytes than it states, the text ends with null characters.</remarks>
    /// <exception cref="InvalidDataException">The text is damaged, or claims to be longer than possible.</exception>
    public static string DecompressGzip(string compressedText)
    {
        var compressedBytes = Convert.FromBase64String(compressedText);
        var compressedLength = compressedBytes.Length - sizeof(int);
        var textLength = BinaryPrimitives.ReadInt32LittleEndian(compressedBytes);
        if (textLength < 0 || textLength > MaxCompressionRatio * compressedLength)
        {
            throw new InvalidDataException(
                $"Cannot decompress the text: {compressedBytes.Length} compressed bytes cannot contain the specified {textLength} bytes.");
        }

        var bytes = new byte[textLength];
        using var gzip = new GZipStream(new MemoryStream(compressedBytes, sizeof(int), compressedLength), CompressionMode.Decompress);
        gzip.ReadAtLeast(bytes, textLength, throwOnEndOfStream: false);

        // The checksum is verified only at the end of the stream.
        gzip.CopyTo(Stream.Null);
        return Encoding.UTF8.GetString(bytes);
    }
}
