using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;

namespace Nexo;

/// <summary>The type of an entry in the preferences file. Increase <see cref="Application.DataVersion"/> when adding a type.</summary>
internal enum EntryKind : byte
{
    Clear = 1,
    Delete,
    Int,
    Float,
    Text,
    NarrowText,
    Secret,
}

/// <summary>
/// Reads and writes the batches that the preferences file consists of. Each save adds one batch with the changed entries.
/// </summary>
/// <remarks>
/// A batch starts with a marker, its length and a checksum. Incomplete batches are skipped, so an interrupted save has no effect.
/// The marker ends with the <see cref="Application.DataVersion"/>. Every future file format must start with such a header. Otherwise,
/// earlier releases would treat the file as damaged and start a new farm.
/// </remarks>
internal static class PreferencesBatch
{
    public const int HeaderLength = 12;
    private const uint BaseMarker = 0x31504E4E;

    /// <summary>The marker of this release. Later releases have higher markers if their data version is higher.</summary>
    private const uint CurrentMarker = BaseMarker + ((Application.DataVersion - 1) << 24);

    private static ReadOnlySpan<byte> MarkerPrefix => "NNP"u8;

    /// <summary>Writes the header of a batch whose entries have already been written. Returns the complete batch.</summary>
    public static ReadOnlySpan<byte> WriteHeader(Span<byte> batch)
    {
        BinaryPrimitives.WriteUInt32LittleEndian(batch, CurrentMarker);
        BinaryPrimitives.WriteInt32LittleEndian(batch[4..], batch.Length);
        BinaryPrimitives.WriteUInt32LittleEndian(batch[8..], ComputeChecksum(CurrentMarker, batch[HeaderLength..]));
        return batch;
    }

    /// <summary>Applies all valid batches of a file to the entries, in order. Returns false if parts of the file are damaged.</summary>
    /// <exception cref="NewerDataException">A later release has stored a batch.</exception>
    public static bool ApplyAll(ReadOnlySpan<byte> file, Dictionary<string, object> entries, SecretBox secrets)
    {
        var isIntact = true;
        while (file.Length > 0)
        {
            var batchLength = GetBatchLength(file, out var marker);
            if (batchLength > 0)
            {
                if (marker > CurrentMarker)
                {
                    throw new NewerDataException();
                }

                isIntact &= TryApplyBatch(file[HeaderLength..batchLength], entries, secrets);
                file = file[batchLength..];
                continue;
            }

            // Skips the damaged part and continues with the next marker.
            isIntact = false;
            file = file[1..];
            var nextMarker = file.IndexOf(MarkerPrefix);
            file = nextMarker < 0 ? [] : file[nextMarker..];
        }

        return isIntact;
    }

    /// <summary>Returns the length of the batch at the start of the data, or 0 if there is no valid batch.</summary>
    private static int GetBatchLength(ReadOnlySpan<byte> bytes, out uint marker)
    {
        marker = 0;
        if (bytes.Length < HeaderLength || !bytes.StartsWith(MarkerPrefix))
        {
            return 0;
        }

        marker = BinaryPrimitives.ReadUInt32LittleEndian(bytes);
        var length = BinaryPrimitives.ReadInt32LittleEndian(bytes[4..]);
        if (length < HeaderLength || length > bytes.Length)
        {
            return 0;
        }

        var storedChecksum = BinaryPrimitives.ReadUInt32LittleEndian(bytes[8..]);
        return storedChecksum == ComputeChecksum(marker, bytes[HeaderLength..length]) ? length : 0;
    }

    private static uint ComputeChecksum(uint marker, ReadOnlySpan<byte> bytes)
    {
        var checksum = (uint)bytes.Length;
        var words = MemoryMarshal.Cast<byte, ulong>(bytes);
        foreach (var word in words)
        {
            checksum = BitOperations.Crc32C(checksum, word);
        }

        var remainingBytes = bytes[(words.Length * sizeof(ulong))..];
        foreach (var remainingByte in remainingBytes)
        {
            checksum = BitOperations.Crc32C(checksum, remainingByte);
        }

        // A damaged marker must not look like the marker of a later version.
        return checksum ^ marker ^ BaseMarker;
    }

    // A batch with a correct checksum can still be invalid if another program or version has written it.
    private static bool TryApplyBatch(ReadOnlySpan<byte> batch, Dictionary<string, object> entries, SecretBox secrets)
    {
        try
        {
            ApplyBatch(batch, entries, secrets);
            return true;
        }
        catch (Exception e) when (e is InvalidDataException or ArgumentException)
        {
            return false;
        }
    }

    private static void ApplyBatch(ReadOnlySpan<byte> batch, Dictionary<string, object> entries, SecretBox secrets)
    {
        while (batch.Length > 0)
        {
            var kind = (EntryKind)batch[0];
            batch = batch[1..];
            if (kind == EntryKind.Clear)
            {
                entries.Clear();
                continue;
            }

            var key = ReadText(ref batch);
            var value = ReadValue(kind, key, ref batch, secrets);

            // Deleted entries have no value, nor do strings that cannot be decrypted.
            if (value == null)
            {
                entries.Remove(key);
            }
            else
            {
                entries[key] = value;
            }
        }
    }

    private static object? ReadValue(EntryKind kind, string key, ref ReadOnlySpan<byte> batch, SecretBox secrets) => kind switch
    {
        EntryKind.Delete => null,
        EntryKind.Int => BinaryPrimitives.ReadInt32LittleEndian(ReadBytes(ref batch, sizeof(int))),
        EntryKind.Float => BinaryPrimitives.ReadSingleLittleEndian(ReadBytes(ref batch, sizeof(float))),
        EntryKind.Text => ReadText(ref batch),
        EntryKind.NarrowText => Encoding.Latin1.GetString(ReadBlock(ref batch)),
        EntryKind.Secret => secrets.Decrypt(key, ReadBlock(ref batch)),
        _ => throw new InvalidDataException($"The preferences contain an entry of the unknown type {kind}."),
    };

    private static string ReadText(ref ReadOnlySpan<byte> batch) => new(MemoryMarshal.Cast<byte, char>(ReadBlock(ref batch)));

    private static ReadOnlySpan<byte> ReadBlock(ref ReadOnlySpan<byte> batch)
    {
        var length = BinaryPrimitives.ReadInt32LittleEndian(ReadBytes(ref batch, sizeof(int)));
        return ReadBytes(ref batch, length);
    }

    /// <summary>Returns the first bytes and removes them from the batch.</summary>
    private static ReadOnlySpan<byte> ReadBytes(ref ReadOnlySpan<byte> batch, int length)
    {
        var bytes = batch[..length];
        batch = batch[length..];
        return bytes;
    }
}
