using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace Nexo;

/// <summary>Converts preferences to the format of the file. The buffer is reused.</summary>
internal sealed class PreferencesWriter
{
    private byte[] _bytes = new byte[256];
    private int _length;

    /// <summary>Returns a batch with the current values of the changed keys.</summary>
    public ReadOnlySpan<byte> Changes(bool cleared, IEnumerable<string> keys, Dictionary<string, object> entries, SecretBox secrets)
    {
        Begin(cleared);
        foreach (var key in keys)
        {
            Write(key, entries.GetValueOrDefault(key), secrets);
        }

        return PreferencesBatch.Seal(_bytes.AsSpan(0, _length));
    }

    /// <summary>Returns a batch that replaces all previous batches.</summary>
    public ReadOnlySpan<byte> Everything(IEnumerable<KeyValuePair<string, object>> entries, SecretBox secrets)
    {
        Begin(cleared: true);
        foreach (var (key, value) in entries)
        {
            Write(key, value, secrets);
        }

        return PreferencesBatch.Seal(_bytes.AsSpan(0, _length));
    }

    private void Begin(bool cleared)
    {
        _length = PreferencesBatch.HeaderLength;
        if (cleared)
        {
            Add(1)[0] = (byte)EntryKind.Clear;
        }
    }

    private void Write(string key, object? value, SecretBox secrets)
    {
        Add(1)[0] = (byte)KindOf(value);
        WriteBlock(MemoryMarshal.AsBytes(key.AsSpan()));
        switch (value)
        {
            case int number:
                BinaryPrimitives.WriteInt32LittleEndian(Add(sizeof(int)), number);
                break;
            case float number:
                BinaryPrimitives.WriteSingleLittleEndian(Add(sizeof(float)), number);
                break;
            case string text when IsNarrow(text):
                BinaryPrimitives.WriteInt32LittleEndian(Add(sizeof(int)), text.Length);
                Encoding.Latin1.GetBytes(text, Add(text.Length));
                break;
            case string text:
                WriteBlock(MemoryMarshal.AsBytes(text.AsSpan()));
                break;
            case Secret secret:
                WriteBlock(secrets.Hide(key, secret.Text));
                break;
            case ClosedSecret closed:
                WriteBlock(closed.Hidden);
                break;
        }
    }

    private void WriteBlock(ReadOnlySpan<byte> bytes)
    {
        BinaryPrimitives.WriteInt32LittleEndian(Add(sizeof(int)), bytes.Length);
        bytes.CopyTo(Add(bytes.Length));
    }

    private Span<byte> Add(int length)
    {
        var start = _length;
        _length += length;
        if (_length > _bytes.Length)
        {
            Array.Resize(ref _bytes, Math.Max(_length, _bytes.Length * 2));
        }

        return _bytes.AsSpan(start, length);
    }

    // These texts need only half the space. All others are stored as UTF-16, so that even invalid Unicode is restored unchanged.
    private static bool IsNarrow(string text) => !text.AsSpan().ContainsAnyExceptInRange('\0', '\u00ff');

    private static EntryKind KindOf(object? value) => value switch
    {
        null => EntryKind.Delete,
        int => EntryKind.Int,
        float => EntryKind.Float,
        string text => IsNarrow(text) ? EntryKind.NarrowText : EntryKind.Text,
        Secret or ClosedSecret => EntryKind.Secret,
        _ => throw new ArgumentException($"Preferences cannot store values of the type {value.GetType().Name}.", nameof(value)),
    };
}
