/*
 * Checks the binary format of localization packages, from single numbers and strings to whole
 * packages, as well as merging and the handling of damaged data. Expected bytes are written as
 * hexadecimal text; Write and CreateReader convert between that text and the streams.
 * StringBinarySerializer reads and writes whole packages, and the last test sends damaged ones
 * through a Translator to see the error that its callers get. CreatePackage is also used by the
 * formatter tests.
 */
using Publisher.Tests.Kernel;
using Quenza.Content.QLocalization;
using Xunit;

namespace Publisher.Tests.Localization;

public class LocalizationPackageTests : PublisherTestBase
{
    /// <summary>The largest 32-bit integer in the format of a package.</summary>
    private const string MaxInt32 = "BFFFFFFF0F";

    private static readonly StringBinarySerializer Serializer = new();

    /// <summary>
    /// The first byte holds a continuation bit (80), a sign bit (40) and the lowest 6 bits; later
    /// bytes hold 7 bits each. A negative number n is stored as -n - 1, so zero has only one form.
    /// For -300, that is 299 = 4 × 64 + 43: 43 is 2B, with both flags EB, and then 04.
    /// </summary>
    [Theory]
    [InlineData(0, "00")]
    [InlineData(63, "3F")]
    [InlineData(64, "8001")]
    [InlineData(-1, "40")]
    [InlineData(-64, "7F")]
    [InlineData(-65, "C001")]
    [InlineData(-300, "EB04")]
    [InlineData(8192, "808001")]
    [InlineData(int.MinValue, "FFFFFFFF0F")]
    [InlineData(long.MaxValue, "BFFFFFFFFFFFFFFFFF01")]
    public void SignedNumbersHaveAVariableLength(long number, string bytes)
    {
        Assert.Equal(bytes, Write(writer => writer.WriteVLQ(number)));
        Assert.Equal(number, CreateReader(bytes).ReadVLQInt64());
    }

    /// <summary>
    /// Without a sign bit, each byte holds 7 bits, lowest first: 300 = 2 × 128 + 44 gives AC (2C
    /// with the continuation bit) and 02. The same bytes mean something else when signed: 7F is 127
    /// here, but -64 above.
    /// </summary>
    [Theory]
    [InlineData(0, "00")]
    [InlineData(127, "7F")]
    [InlineData(300, "AC02")]
    [InlineData(ulong.MaxValue, "FFFFFFFFFFFFFFFFFF01")]
    public void UnsignedNumbersHaveAVariableLength(ulong number, string bytes)
    {
        Assert.Equal(bytes, Write(writer => writer.WriteVLQ(number)));
        Assert.Equal(number, CreateReader(bytes).ReadVLQUInt64());
    }

    [Fact]
    public void NumbersOutOfRangeAreRejected()
    {
        // The largest value has to pass, so the errors below come from the limit itself and not
        // from the length of five bytes.
        Assert.Equal(int.MaxValue, CreateReader(MaxInt32).ReadVLQInt32());

        // These numbers exceed the largest value of their type by 1.
        Assert.Throws<OverflowException>(() => CreateReader("8080808010").ReadVLQInt32());
        // This is 4 × 128 × 128 = 65,536 as an unsigned number.
        Assert.Throws<OverflowException>(() => CreateReader("808004").ReadVLQUInt16());
    }

    /// <summary>The first byte is 0 for null and 1 for a string, whose length and characters follow.</summary>
    [Theory]
    [InlineData(null, "00")]
    [InlineData("", "0100")]
    [InlineData("ab", "01026162")]
    public void StringsCanBeNull(string? text, string bytes)
    {
        Assert.Equal(bytes, Write(writer => writer.WriteNullableString(text)));
        Assert.Equal(text, CreateReader(bytes).ReadNullableString());
    }

    [Theory]

    // An empty package, and a package with the text "OK".
    [InlineData("010000")]
    [InlineData("01034F4B00010275690102" + "6F6B0000000000")]

    // A text with word forms, a variation and a named placeholder.
    [InlineData("0104610062000101620101" + "6B" + "008001" + "0101" + "01010202" + "01016E00")]
    public void APackageIsReadAndWrittenByteForByte(string bytes)
    {
        // Passing null as the package makes the test independent of any package that was loaded
        // before.
        var package = Serializer.Deserialize(
            new MemoryStream(Convert.FromHexString(bytes)), bundleName: null, locPackage: null, ExportVariant.Basic).SuccessValue;

        var writtenBytes = new MemoryStream();
        Serializer.Serialize(package, locale: null, writtenBytes, ExportVariant.Basic);
        // Comparing bytes instead of objects also checks that order and number lengths survive the
        // round trip.
        Assert.Equal(bytes, Convert.ToHexString(writtenBytes.ToArray()));
    }

    [Fact]
    public void AnotherVersionIsRejected()
    {
        // The stream ends after the version, so the version has to be checked before anything else
        // is read. Otherwise, the error would be about missing data.
        var read = Serializer.Deserialize(new MemoryStream([2]), bundleName: null, locPackage: null, ExportVariant.Basic);

        Assert.Equal(DeserializationError.WrongVersion, read.ErrorValue);
        Assert.Equal("Expected locale version 1, found 2", read.ErrorInfo!.Message);
    }

    [Fact]
    public void MergingAddsTheTextsOfAnotherPackage()
    {
        // The fruit exists in both farm packages: the later text replaces it but keeps its
        // position. New keys and bundles are added at the end, and cow, which is missing from the
        // other package, stays.
        var package = CreatePackage("farm", ("fruit", "Kiwi"), ("cow", "Kuh"));
        package.Merge(CreatePackage("farm", ("fruit", "Äpfel"), ("egg", "Ei")));
        package.Merge(CreatePackage("shop", ("fruit", "Birnen")));

        // The texts are looked up in the merged package, so Merge has to take over the string data
        // and not just the values that point to it.
        var texts =
            from bundle in package.Bundles
            from text in bundle.Value.Strings
            select $"{bundle.Key}/{text.Key} {package.GetString(text.Value.Value)}";
        Assert.Equal(["farm/fruit Äpfel", "farm/cow Kuh", "farm/egg Ei", "shop/fruit Birnen"], texts);
    }

    /// <summary>
    /// The first byte is the version, so all rows that start with 01 get past that check and fail
    /// later.
    /// </summary>
    [Theory]

    // Truncated packages.
    [InlineData("", LoadError.InvalidFormat)]
    [InlineData("01034F4B0001027569", LoadError.InvalidFormat)]

    // Sizes that are negative or exceed the available memory.
    [InlineData("010040", LoadError.InvalidFormat)]
    [InlineData("01" + MaxInt32 + "4F4B00", LoadError.InvalidFormat)]
    [InlineData("0100" + MaxInt32, LoadError.InvalidFormat)]
    [InlineData("0100010161" + MaxInt32, LoadError.InvalidFormat)]

    // An unknown version.
    [InlineData("02", LoadError.Unknown)]
    public void ADamagedPackageIsRejectedWithoutLargeAllocations(string bytes, LoadError expectedError)
    {
        // The list of files is given directly, so no manifest is read, and the damaged bytes are
        // the only resource.
        var settings = new TranslatorSettings.Builder(
            new LocalizationSettings(),
            new LocaleSelector(),
            _ => new StreamResult(new MemoryStream(Convert.FromHexString(bytes))),
            static _ => ["texts"]).Build();
        var translator = new Translator(new LocalizationSettings(), settings);

        // 10 × 2^20 bytes, or 10 MiB. Reserving memory for a claimed size of 2,147,483,647 before
        // checking it would far exceed this.
        const long AllocationLimit = 10 << 20;
        // This counter covers only the current thread, so the limit is meaningful only while
        // ReloadStrings does its work on the calling thread.
        var allocatedBefore = GC.GetAllocatedBytesForCurrentThread();
        var result = translator.ReloadStrings();
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - allocatedBefore, 0, AllocationLimit);
        // Unlike the serializer, which reports WrongVersion, the translator reports an unknown
        // version as Unknown.
        Assert.Equal(expectedError, result.ErrorValue);
    }

    /// <summary>Creates a package with a single bundle of texts.</summary>
    internal static LocPackage CreatePackage(string bundleName, params (string Key, string Text)[] texts)
    {
        // The package stores the text itself, and an entry holds only the value returned by
        // AddStringData. An entry can therefore be resolved only with the package that its text
        // was added to.
        var package = new LocPackage();
        package.Bundles.Add(bundleName, new LocBundle());
        foreach (var (key, text) in texts)
        {
            package.Bundles[bundleName].Strings.Add(key, new LocString { Value = package.AddStringData(text) });
        }

        return package;
    }

    private static string Write(Action<BinaryWriter> write)
    {
        var stream = new MemoryStream();
        write(new BinaryWriter(stream));
        // The result has upper-case digits, so expected bytes have to be written in upper case as
        // well.
        return Convert.ToHexString(stream.ToArray());
    }

    private static BinaryReader CreateReader(string bytes) => new(new MemoryStream(Convert.FromHexString(bytes)));
}
