using Publisher.Tests.Kernel;
using Quenza.Content.QLocalization;
using Xunit;

namespace Publisher.Tests.Localization;

public class LocalizationPackageTests : PublisherTestBase
{
    private static readonly StringBinarySerializer Serializer = new();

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
        Assert.Equal(int.MaxValue, CreateReader("BFFFFFFF0F").ReadVLQInt32());
        Assert.Throws<OverflowException>(() => CreateReader("8080808010").ReadVLQInt32());
        Assert.Throws<OverflowException>(() => CreateReader("808004").ReadVLQUInt16());
    }

    [Fact]
    public void StringsCanBeNull()
    {
        Assert.Equal("0001000102" + "6162", Write(writer =>
        {
            writer.WriteNullableString(null);
            writer.WriteNullableString("");
            writer.WriteNullableString("ab");
        }));
        Assert.Null(CreateReader("00").ReadNullableString());
        Assert.Equal("ab", CreateReader("01026162").ReadNullableString());
    }

    [Theory]
    [InlineData("010000")]
    [InlineData("01034F4B00010275690102" + "6F6B0000000000")]
    [InlineData("0104610062000101620101" + "6B" + "008001" + "0101" + "01010202" + "01016E00")]
    public void APackageIsReadAndWrittenByteForByte(string bytes)
    {
        var read = Serializer.Deserialize(new MemoryStream(Convert.FromHexString(bytes)), null, null, ExportVariant.Basic);

        var written = new MemoryStream();
        Serializer.Serialize(read.SuccessValue, locale: null, written, ExportVariant.Basic);
        Assert.Equal(bytes, Convert.ToHexString(written.ToArray()));
    }

    [Fact]
    public void AnotherVersionIsRejected()
    {
        var read = Serializer.Deserialize(new MemoryStream([2]), bundleName: null, locPackage: null, ExportVariant.Basic);

        Assert.Equal(DeserializationError.WrongVersion, read.ErrorValue);
        Assert.Equal("Expected locale version 1, found 2", read.ErrorInfo!.Message);
    }

    [Fact]
    public void MergingAddsTheTextsOfAnotherPackage()
    {
        var first = CreatePackage("b", ("k", "XY"), ("z", "Z"));
        first.Merge(CreatePackage("b", ("k", "Äpfel"), ("n", "N")));
        first.Merge(CreatePackage("c", ("k", "C")));

        Assert.Equal(
            ["b/k Äpfel", "b/z Z", "b/n N", "c/k C"],
            first.Bundles.SelectMany(bundle => bundle.Value.Strings.Select(text => $"{bundle.Key}/{text.Key} {first.GetString(text.Value.Value)}")));
    }

    /// <summary>The packages are truncated, or contain sizes that exceed the available memory.</summary>
    [Theory]
    [InlineData("01034F4B0001027569")]
    [InlineData("01BFFFFFFF0F4F4B00")]
    [InlineData("0100BFFFFFFF0F")]
    [InlineData("01000101" + "61BFFFFFFF0F")]
    [InlineData("010040")]
    [InlineData("")]
    [InlineData("02")]
    public void ADamagedPackageIsRejectedWithoutLargeAllocations(string bytes)
    {
        var selector = new LocaleSelector();
        var translator = new Translator(new LocalizationSettings(), new TranslatorSettings.Builder(
            new LocalizationSettings(),
            selector,
            _ => new StreamResult(new MemoryStream(Convert.FromHexString(bytes))),
            static _ => ["texts"]).Build());

        var before = GC.GetAllocatedBytesForCurrentThread();
        var loaded = translator.ReloadStrings();

        Assert.Equal(bytes == "02" ? LoadError.Unknown : LoadError.InvalidFormat, loaded.ErrorValue);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 10 << 20);
    }

    internal static LocPackage CreatePackage(string bundle, params (string Key, string Text)[] texts)
    {
        var package = new LocPackage();
        package.Bundles.Add(bundle, new LocBundle());
        foreach (var (key, text) in texts)
        {
            package.Bundles[bundle].Strings.Add(key, new LocString { Value = package.AddStringData(text) });
        }

        return package;
    }

    private static string Write(Action<BinaryWriter> write)
    {
        var stream = new MemoryStream();
        write(new BinaryWriter(stream));
        return Convert.ToHexString(stream.ToArray());
    }

    private static BinaryReader CreateReader(string bytes) => new(new MemoryStream(Convert.FromHexString(bytes)));
}
