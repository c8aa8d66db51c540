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
/// A batch starts with a marker, its length and a checksum. It is applied completely or not at all, so an interrupted save has no effect.
/// The marker ends with the <see cref="Application.DataVersion"/>. Every future file format must start with such a header. Otherwise,
/// earlier releases would treat the file as damaged and start a new farm.
/// </remarks>
internal static class PreferencesBatch
{
    public const int HeaderLength = 12;
    private const uint BaseMarker = 0x31504E4E;
    private const uint Marker = BaseMarker + ((Application.DataVersion - 1) << 24);

    private static ReadOnlySpan<byte> MarkerPrefix => "NNP"u8;

    /// <summary>Writes the header of a batch whose entries have already been written.</summary>
    public static ReadOnlySpan<byte> WriteHeader(Span<byte> batch)
    {
        BinaryPrimitives.WriteUInt32LittleEndian(batch, Marker);
        BinaryPrimitives.WriteInt32LittleEndian(batch[4..], batch.Length);
        BinaryPrimitives.WriteUInt32LittleEndian(batch[8..], ComputeChecksum(Marker, batch[HeaderLength..]));
        return batch;
    }

    /// <summary>Applies all valid batches in order. Returns false if the file also contains damaged parts.</summary>
    /// <exception cref="NewerDataException">A later release has stored a batch.</exception>
    public static bool ApplyAll(ReadOnlySpan<byte> file, Dictionary<string, object> entries, SecretBox secrets)
    {
        var isIntact = true;
        while (file.Length > 0)
        {
            var length = GetValidLength(file, out var marker);
            if (length > 0)
            {
                if (marker > Marker)
                {
                    throw new NewerDataException();
                }

                isIntact &= TryApply(file[HeaderLength..length], entries, secrets);
                file = file[length..];
                continue;
            }

            // Skips the damaged part and continues with the next marker.
            isIntact = false;
            file = file[1..];
            var next = file.IndexOf(MarkerPrefix);
            file = next < 0 ? [] : file[next..];
        }

        return isIntact;
    }

    /// <summary>Returns the length of the batch at the start of the data, or 0 if there is no valid batch.</summary>
    private static int GetValidLength(ReadOnlySpan<byte> file, out uint marker)
    {
        marker = 0;
        if (file.Length < HeaderLength || !file.StartsWith(MarkerPrefix))
        {
            return 0;
        }

        marker = BinaryPrimitives.ReadUInt32LittleEndian(file);
        var length = BinaryPrimitives.ReadInt32LittleEndian(file[4..]);
        if (length < HeaderLength || length > file.Length)
        {
            return 0;
        }

        var storedChecksum = BinaryPrimitives.ReadUInt32LittleEndian(file[8..]);
        return storedChecksum == ComputeChecksum(marker, file[HeaderLength..length]) ? length : 0;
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
    private static bool TryApply(ReadOnlySpan<byte> batch, Dictionary<string, object> entries, SecretBox secrets)
    {
        try
        {
            Apply(batch, entries, secrets);
            return true;
        }
        catch (Exception e) when (e is InvalidDataException or ArgumentException)
        {
            return false;
        }
    }

    private static void Apply(ReadOnlySpan<byte> batch, Dictionary<string, object> entries, SecretBox secrets)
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
