using System.Text;

namespace Quenza.Content.QLocalization;

/// <summary>The strings of one language: bundles of records, and a byte array with the encoded strings that the records refer to.</summary>
/// <remarks>The encoded strings are separated by zero bytes and decoded when they are read.</remarks>
public class LocPackage
{
    private byte[]? _data;
    private int _length;

    public OrderedDictionary<string, LocBundle> Bundles { get; internal set; } = [];

    /// <summary>The encoded strings, or null if the package is empty.</summary>
    public ReadOnlyMemory<byte>? StringData
    {
        get => _data?.AsMemory(0, _length);
        internal set
        {
            _data = value?.ToArray();
            _length = _data?.Length ?? 0;
        }
    }

    /// <summary>Returns the text at a byte offset. Throws if the text extends beyond the data.</summary>
    public string GetString(int offset)
    {
        var textAndRest = _data.AsSpan(0, _length)[offset..];
        var text = textAndRest[..textAndRest.IndexOf((byte)0)];
        return Encoding.UTF8.GetString(text);
    }

    /// <summary>Adds a string and returns its byte offset.</summary>
    public int AddStringData(string str)
    {
        var offset = _length;
        var textLength = Encoding.UTF8.GetByteCount(str);
        Encoding.UTF8.GetBytes(str, AppendBytes(textLength + 1));
        return offset;
    }

    /// <summary>Adds the strings of a bundle, and writes their offsets into the bundle's existing records.</summary>
    /// <param name="variationStrings">The strings of the variations by key. A variation without a string uses the base string.</param>
    public void AddStringData(
        string bundleName,
        IReadOnlyDictionary<string, string> strings,
        IReadOnlyDictionary<string, IReadOnlyList<string?>> variationStrings)
    {
        var records = Bundles[bundleName].Strings;
        foreach (var (key, text) in strings)
        {
            records[key].Value = AddStringData(text);
        }

        foreach (var (key, texts) in variationStrings)
        {
            var record = records[key];
            for (var i = 0; i < texts.Count; i++)
            {
                var offset = texts[i] is { } text ? AddStringData(text) : record.Value;
                record.Variations![i] = record.Variations[i] with { StringValue = offset };
            }
        }
    }

    /// <summary>Moves all strings from another package into this one, replacing strings with the same keys.</summary>
    /// <remarks>The other package must not be used afterwards.</remarks>
    public void Merge(LocPackage otherPackage)
    {
        if (_data == null)
        {
            Bundles = otherPackage.Bundles;
            _data = otherPackage._data;
            _length = otherPackage._length;
            return;
        }

        var oldLength = _length;
        var otherData = otherPackage._data.AsSpan(0, otherPackage._length);
        otherData.CopyTo(AppendBytes(otherData.Length));
        foreach (var (name, bundle) in otherPackage.Bundles)
        {
            foreach (var record in bundle.Strings.Values)
            {
                ShiftOffsets(record, oldLength);
            }

            if (!Bundles.TryAdd(name, bundle))
            {
                MergeBundle(Bundles[name], bundle);
            }
        }
    }

    private static void ShiftOffsets(LocString record, int byteCount)
    {
        record.Value += byteCount;
        for (var i = 0; i < record.Variations?.Count; i++)
        {
            var variation = record.Variations[i];
            record.Variations[i] = variation with { StringValue = variation.StringValue + byteCount };
        }
    }

    private static void MergeBundle(LocBundle bundle, LocBundle otherBundle)
    {
        foreach (var (key, record) in otherBundle.Strings)
        {
            bundle.Strings[key] = record;
        }

        foreach (var (key, comment) in otherBundle.Comments ?? [])
        {
            bundle.Comments ??= [];
            bundle.Comments[key] = comment;
        }
    }

    /// <summary>Extends the data by the given number of bytes, and returns the new bytes for the caller to fill.</summary>
    /// <remarks>The array at least doubles in size when it is full, so that many small additions remain fast.</remarks>
    private Span<byte> AppendBytes(int byteCount)
    {
        var newLength = checked(_length + byteCount);
        if (_data == null)
        {
            _data = new byte[newLength];
        }
        else if (newLength > _data.Length)
        {
            var doubledLength = (int)Math.Min(_data.Length * 2L, Array.MaxLength);
            Array.Resize(ref _data, Math.Max(newLength, doubledLength));
        }

        var addedBytes = _data.AsSpan(_length, byteCount);
        _length = newLength;
        return addedBytes;
    }
}
