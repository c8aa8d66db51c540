using System.Text;

namespace Quenza.Content.QLocalization;

/// <summary>
/// The texts of one language: bundles of records that point into one block of bytes, where the texts lie one after the other, each ended by
/// a zero. Texts are decoded when they are asked for.
/// </summary>
public class LocPackage
{
    private byte[]? _data;
    private int _length;

    public OrderedDictionary<string, LocBundle> Bundles { get; internal set; } = [];

    /// <summary>The block of texts; none until there is one.</summary>
    public ReadOnlyMemory<byte>? StringData
    {
        get => _data?.AsMemory(0, _length);
        internal set => (_data, _length) = (value?.ToArray(), value?.Length ?? 0);
    }

    /// <summary>The text that begins at an offset; one that does not lie whole in the block throws.</summary>
    public string GetString(int offset)
    {
        var rest = _data.AsSpan(0, _length)[offset..];
        return Encoding.UTF8.GetString(rest[..rest.IndexOf((byte)0)]);
    }

    /// <summary>Adds a text and answers its offset.</summary>
    public int AddStringData(string str)
    {
        var offset = _length;
        var size = Encoding.UTF8.GetByteCount(str);
        Encoding.UTF8.GetBytes(str, Grow(size + 1));
        return offset;
    }

    /// <summary>Adds the texts of a bundle whose records are there already, and points the records at them.</summary>
    /// <param name="variationStrings">For each key the texts of its variations; one that is missing shares the base text.</param>
    public void AddStringData(
        string bundleName, IReadOnlyDictionary<string, string> strings, IReadOnlyDictionary<string, IReadOnlyList<string?>> variationStrings)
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

    /// <summary>Takes everything out of another package, which is of no use afterwards. Its texts replace those of the same keys.</summary>
    public void Merge(LocPackage otherPackage)
    {
        if (_data == null)
        {
            (Bundles, _data, _length) = (otherPackage.Bundles, otherPackage._data, otherPackage._length);
            return;
        }

        var shift = _length;
        otherPackage._data.AsSpan(0, otherPackage._length).CopyTo(Grow(otherPackage._length));
        foreach (var (name, bundle) in otherPackage.Bundles)
        {
            foreach (var record in bundle.Strings.Values)
            {
                Move(record, shift);
            }

            if (!Bundles.TryAdd(name, bundle))
            {
                Merge(Bundles[name], bundle);
            }
        }
    }

    private static void Move(LocString record, int shift)
    {
        record.Value += shift;
        for (var i = 0; i < record.Variations?.Count; i++)
        {
            record.Variations[i] = record.Variations[i] with { StringValue = record.Variations[i].StringValue + shift };
        }
    }

    private static void Merge(LocBundle bundle, LocBundle other)
    {
        foreach (var (key, record) in other.Strings)
        {
            bundle.Strings[key] = record;
        }

        foreach (var (key, comment) in other.Comments ?? [])
        {
            (bundle.Comments ??= [])[key] = comment;
        }
    }

    /// <summary>
    /// Makes room at the end, filled with zeros. The block grows by leaps, so that many small additions cost no more than one.
    /// </summary>
    private Span<byte> Grow(int size)
    {
        var length = checked(_length + size);
        if (_data == null || length > _data.Length)
        {
            Array.Resize(ref _data, _data == null ? length : Math.Max(length, (int)Math.Min(_data.Length * 2L, Array.MaxLength)));
        }

        var room = _data.AsSpan(_length, size);
        _length = length;
        return room;
    }
}
