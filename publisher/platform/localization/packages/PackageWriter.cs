/*
 * Writes a package in one forward pass, with a count or length before each group of items, so that
 * no end markers are needed. The private overloads write one record and one list of grammatical
 * forms. StringBinarySerializer reads the fields in exactly this order, so both classes must
 * change together.
 */
using System.Text;

namespace Quenza.Content.QLocalization;

/// <summary>Writes packages in the binary format: first the text data, then the bundles with their records.</summary>
internal static class PackageWriter
{
    /// <summary>
    /// Deserialize accepts only this number, so a changed layout needs a new one.
    /// </summary>
    public const int Version = 1;

    /// <summary>Writes a localization package to a stream, and leaves the stream open.</summary>
    public static void Write(LocPackage package, Stream stream)
    {
        using var writer = new BinaryWriter(stream, Encoding.UTF8, leaveOpen: true);
        // A package without text gets an empty block. If it also has no bundles, the output is the
        // three bytes 1, 0, 0.
        var stringData = package.StringData ?? default;
        writer.WriteVLQ(Version);
        writer.WriteVLQ(stringData.Length);
        writer.Write(stringData.Span);
        writer.WriteVLQ(package.Bundles.Count);
        foreach (var (name, bundle) in package.Bundles)
        {
            writer.Write(name);
            writer.WriteVLQ(bundle.Strings.Count);
            foreach (var (key, record) in bundle.Strings)
            {
                writer.Write(key);
                Write(writer, record);
            }
        }
    }

    private static void Write(BinaryWriter writer, LocString record)
    {
        // The offset counts from the start of the text data, not of the stream. An offset of 100
        // takes two bytes, 0xA4 and 0x01.
        writer.WriteVLQ(record.Value);
        writer.WriteVLQ(record.Attributes.Value);
        Write(writer, record.ReplacementAttributes);
        writer.WriteVLQ(record.Variations?.Count ?? 0);
        foreach (var variation in record.Variations ?? [])
        {
            Write(writer, variation.Attributes);
            writer.WriteVLQ(variation.StringValue);
        }

        writer.WriteVLQ(record.NamedParameters?.Count ?? 0);
        foreach (var (name, index) in record.NamedParameters ?? [])
        {
            writer.Write(name);
            writer.WriteVLQ(index);
        }
    }

    private static void Write(BinaryWriter writer, List<LocStringAttributes>? attributes)
    {
        // Null and an empty list both become the count 0, which is read back as null.
        writer.WriteVLQ(attributes?.Count ?? 0);
        foreach (var forms in attributes ?? [])
        {
            writer.WriteVLQ(forms.Value);
        }
    }
}
