/*
 * Bakes small translation files from an asset folder and checks the resulting resources or the
 * reported error. The first test reads the packages back through Resources, and the second expects
 * Bake to throw. Dispose resets the static state and then disposes of the folder, so no test sees
 * the resources of another.
 */
using Bake;
using Xunit;

namespace Nexo.Tests;

public sealed class TextBakingTests : IDisposable
{
    private readonly AssetFolder _assets = new();

    public void Dispose()
    {
        StaticState.Reset();
        _assets.Dispose();
    }

    [Fact]
    public void EachLanguageIsBakedIntoAPackageWithNumberedPlaceholders()
    {
        // Placeholders are numbered by first appearance: {what} becomes {0}, {gold} becomes {1},
        // and the second {what} is {0} again. The German text may leave out {what}.
        _assets
            .AddFile("localization/farm/en_US.txt", "# remark\n\nsale = {what} for {gold}, {what}!\n")
            .AddFile("localization/farm/de_DE.txt", "sale = {gold}\n")
            .Bake();

        Assert.Equal("Localization/farm\n", Resources.ReadText("Localization/manifest"));
        Assert.Contains("{0} for {1}, {0}!", Resources.ReadText("Localization/farm/en_US"), StringComparison.Ordinal);
        Assert.NotNull(Resources.ReadBytes("Localization/farm/de_DE"));
    }

    [Theory]
    [InlineData("a = 1", "(1): error ASSET: 'b' is missing")]
    [InlineData("a = 1\nb = 2\nc = 3", "(3): error ASSET: 'c' does not exist in the original language")]
    [InlineData("a = 1\na = 2", "(2): error ASSET: 'a' is defined twice")]
    [InlineData("# remark\na", "(2): error ASSET: write each line as 'key = text'")]
    public void AnErrorNamesTheLineOfTheTranslation(string german, string fault)
    {
        _assets.AddFile("localization/farm/en_US.txt", "a = 1\nb = 2").AddFile("localization/farm/de_DE.txt", german);

        var error = Assert.Throws<AssetException>(() => _assets.Bake());
        Assert.EndsWith("de_DE.txt" + fault, error.Message, StringComparison.Ordinal);
    }
}
