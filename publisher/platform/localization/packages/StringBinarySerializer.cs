/*
 * Converts packages to and from the binary layout that PackageWriter defines. Deserialize checks
 * the version, reads a complete new package through the nested Read methods, and only then merges
 * it into the caller's package, if there is one. The Read methods share one reader and depend on
 * its position, so each must consume exactly the bytes that were written for its part.
 */
using System.Globalization;
using System.Text;
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Reads and writes localization packages in a binary format. Stateless.</summary>
public class StringBinarySerializer : IStringPackageSerializer
{
    public const int Version = PackageWriter.Version;

    /// <summary>
    /// The layout is the same for every locale and variant, so these two arguments are ignored.
    /// </summary>
    public void Serialize(LocPackage inputPackage, Locale? locale, Stream outputStream, ExportVariant exportVariant) =>
        PackageWriter.Write(inputPackage, outputStream);

    public Result<LocPackage, DeserializationError> Deserialize(
        Stream? inputStream, string? bundleName, LocPackage? locPackage, ExportVariant exportVariant)
    {
        if (inputStream == null)
        {
            // The enum has no value for a missing stream.
            return Result<LocPackage, DeserializationError>.Error(
                DeserializationError.NoError, "StringBinarySerializer.Deserialize: null inputStream");
        }

        // The stream must be seekable because LimitToRemainingBytes needs its length and position.
        // The caller's stream stays open.
        using var reader = new BinaryReader(ToSeekableStream(inputStream), Encoding.UTF8, leaveOpen: true);
        var version = reader.ReadVLQInt32();
        if (version != Version)
        {
            return Result<LocPackage, DeserializationError>.Error(
                DeserializationError.WrongVersion,
                string.Create(CultureInfo.InvariantCulture, $"Expected locale version {Version}, found {version}"));
        }

        // Reading finishes before the merge starts, so an exception caused by damaged data leaves
        // locPackage unchanged.
        var package = ReadPackage(reader);
        if (locPackage != null)
        {
            // The merge moves the new records into locPackage and shifts their offsets, so only
            // locPackage may be used from here on.
            locPackage.Merge(package);
        }

        return Result<LocPackage, DeserializationError>.Success(locPackage ?? package);
    }

    private static Stream ToSeekableStream(Stream stream)
    {
        if (stream.CanSeek)
        {
            return stream;
        }

        var copy = new MemoryStream();
        stream.CopyTo(copy);
        // CopyTo leaves the position at the end of the copy, where the reader would find no data.
        copy.Position = 0;
        return copy;
    }

    /// <summary>
    /// Limits a stored size to the number of remaining bytes. Otherwise, a damaged file could request all available memory.
    /// </summary>
    private static int LimitToRemainingBytes(BinaryReader reader, int size) =>
        (int)Math.Min(size, reader.BaseStream.Length - reader.BaseStream.Position);

    private static LocPackage ReadPackage(BinaryReader reader)
    {
        // If the text data is cut short, the remaining bytes are taken as text and the next read
        // throws an EndOfStreamException.
        var dataLength = LimitToRemainingBytes(reader, reader.ReadVLQInt32());
        var package = new LocPackage { StringData = reader.ReadBytes(dataLength) };
        var bundleCount = reader.ReadVLQInt32();
        package.Bundles = new OrderedDictionary<string, LocBundle>(LimitToRemainingBytes(reader, bundleCount));
        // Only the initial capacity is limited, not the loop. With a stored count of 1000 and 200
        // bytes left, the dictionary starts with room for 200, and reading past the end throws.
        for (var i = 0; i < bundleCount; i++)
        {
            package.Bundles[reader.ReadString()] = ReadBundle(reader);
        }

        return package;
    }

    private static LocBundle ReadBundle(BinaryReader reader)
    {
        var stringCount = reader.ReadVLQInt32();
        var strings = new OrderedDictionary<string, LocString>(LimitToRemainingBytes(reader, stringCount));
        for (var i = 0; i < stringCount; i++)
        {
            // C# evaluates the index before the assigned value, so the key is read before its
            // record, as it was written. A repeated key replaces the earlier record.
            strings[reader.ReadString()] = ReadLocString(reader);
        }

        return new LocBundle { Strings = strings };
    }

    /// <summary>
    /// The initializers run from top to bottom, so their order is the field order of the format.
    /// Swapping two of them would put values into the wrong properties.
    /// </summary>
    private static LocString ReadLocString(BinaryReader reader) => new()
    {
        Value = reader.ReadVLQInt32(),
        Attributes = new LocStringAttributes(reader.ReadVLQInt32()),
        ReplacementAttributes = ReadList(reader, ReadAttributes),
        Variations = ReadList(reader, static reader => new LocVariationEntry(ReadList(reader, ReadAttributes), reader.ReadVLQInt32())),
        NamedParameters = ReadNamedParameters(reader),
    };

    private static LocStringAttributes ReadAttributes(BinaryReader reader) => new(reader.ReadVLQInt32());

    /// <summary>Reads a list. Returns null if it is empty.</summary>
    private static List<T>? ReadList<T>(BinaryReader reader, Func<BinaryReader, T> readItem)
    {
        List<T>? list = null;
        var count = reader.ReadVLQInt32();
        for (var i = 0; i < count; i++)
        {
            // The list grows with the items actually read instead of being sized by the count. A
            // count that is too large therefore ends in an exception at the end of the stream, not
            // in a huge allocation.
            list ??= [];
            list.Add(readItem(reader));
        }

        return list;
    }

    /// <summary>Reads the index of each named placeholder. Returns null if there are none.</summary>
    private static OrderedDictionary<string, int>? ReadNamedParameters(BinaryReader reader)
    {
        OrderedDictionary<string, int>? indexes = null;
        var count = reader.ReadVLQInt32();
        for (var i = 0; i < count; i++)
        {
            indexes ??= [];
            var name = reader.ReadString();
            // If a name occurs twice, its last index is kept.
            indexes[name] = reader.ReadVLQInt32();
        }

        return indexes;
    }
}
