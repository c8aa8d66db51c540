using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace Nexo;

/// <summary>Converts preferences to the format of the preferences file. Each result is only valid until the next call.</summary>
internal sealed class PreferencesWriter
{
    private byte[] _bytes = new byte[256];
    private int _length;

    /// <summary>Serializes the current values of the changed keys as a batch.</summary>
    /// <param name="isCleared">Whether all earlier entries were deleted before these changes.</param>
    public ReadOnlySpan<byte> WriteChanges(bool isCleared, IEnumerable<string> keys, Dictionary<string, object> entries, SecretBox secrets)
    {
        StartBatch(isCleared);
        foreach (var key in keys)
        {
            Write(key, entries.GetValueOrDefault(key), secrets);
        }

        return PreferencesBatch.WriteHeader(_bytes.AsSpan(0, _length));
    }

    /// <summary>Serializes all entries as a batch that replaces all previous batches in the file.</summary>
    public ReadOnlySpan<byte> WriteAll(IEnumerable<KeyValuePair<string, object>> entries, SecretBox secrets)
    {
        StartBatch(isCleared: true);
        foreach (var (key, value) in entries)
        {
            Write(key, value, secrets);
        }

        return PreferencesBatch.WriteHeader(_bytes.AsSpan(0, _length));
    }

    private void StartBatch(bool isCleared)
    {
        _length = PreferencesBatch.HeaderLength;
        if (isCleared)
        {
            Extend(1)[0] = (byte)EntryKind.Clear;
        }
    }

    private void Write(string key, object? value, SecretBox secrets)
    {
        Extend(1)[0] = (byte)GetKind(value);
        WriteBlock(MemoryMarshal.AsBytes(key.AsSpan()));

        // For a deleted entry, the value is null and only the key is written.
        switch (value)
        {
            case int number:
                BinaryPrimitives.WriteInt32LittleEndian(Extend(sizeof(int)), number);
                break;
            case float number:
                BinaryPrimitives.WriteSingleLittleEndian(Extend(sizeof(float)), number);
                break;
            case string text when IsLatin1(text):
                BinaryPrimitives.WriteInt32LittleEndian(Extend(sizeof(int)), text.Length);
                Encoding.Latin1.GetBytes(text, Extend(text.Length));
                break;
            case string text:
                WriteBlock(MemoryMarshal.AsBytes(text.AsSpan()));
                break;
            case Secret secret:
                WriteBlock(secrets.Encrypt(key, secret.Text));
                break;
            case InaccessibleSecret inaccessibleSecret:
                WriteBlock(inaccessibleSecret.Encrypted);
                break;
        }
    }

    private void WriteBlock(ReadOnlySpan<byte> bytes)
    {
        BinaryPrimitives.WriteInt32LittleEndian(Extend(sizeof(int)), bytes.Length);
        bytes.CopyTo(Extend(bytes.Length));
    }

    private Span<byte> Extend(int length)
    {
        var start = _length;
        _length += length;
        if (_length > _bytes.Length)
        {
            Array.Resize(ref _bytes, Math.Max(_length, _bytes.Length * 2));
        }

        return _bytes.AsSpan(start, length);
    }

    // Latin-1 strings need only half the space. All others are stored as UTF-16, so that even invalid Unicode is restored unchanged.
    private static bool IsLatin1(string text) => !text.AsSpan().ContainsAnyExceptInRange('\0', '\u00ff');

    private static EntryKind GetKind(object? value) => value switch
    {
        null => EntryKind.Delete,
        int => EntryKind.Int,
        float => EntryKind.Float,
        string text => IsLatin1(text) ? EntryKind.NarrowText : EntryKind.Text,
        Secret or InaccessibleSecret => EntryKind.Secret,
        _ => throw new ArgumentException($"Preferences cannot store values of the type {value.GetType().Name}.", nameof(value)),
    };
}
