/*
 * Checks how the baker treats text and data files: simultaneous bakes, the errors for malformed
 * JSON, and a leading byte order mark. Each test writes its files into a fresh temporary folder
 * and then bakes it.
 */
using Bake;
using Xunit;

namespace Nexo.Tests;

public sealed class ResourceBakerTests : IDisposable
{
    private readonly AssetFolder _assets = new();

    public void Dispose() => _assets.Dispose();

    [Fact]
    public void ParallelBuildsBakeTheSameFolderOneAfterAnother()
    {
        var fileNames = Enumerable.Range(0, 100).Select(static i => $"orders-{i}.txt").Order(StringComparer.Ordinal).ToArray();
        // Each file gets its own name as its content.
        Array.ForEach(fileNames, fileName => _assets.AddFile("data/" + fileName, content: fileName));

        // A collision between the bakes would surface as an exception from Parallel.For or as a
        // wrong list of files.
        Parallel.For(0, 8, _ => ResourceBaker.Bake(_assets.SourceFolder, _assets.BakedFolder));

        var bakedFileNames = Directory.GetFiles(_assets.BakedFolder, "*", SearchOption.AllDirectories).Select(Path.GetFileName);
        Assert.Equal(fileNames, bakedFileNames.Order(StringComparer.Ordinal));
    }

    [Theory]
    [InlineData("{\"hat\": {},\n\"hat\": {}}", "hats.json(2): error ASSET: 'hat' is defined twice")]
    [InlineData("{\n\"hat\": [1, 2,]}", "hats.json(2): error ASSET: The JSON array contains a trailing comma")]
    [InlineData("{\"hat\": 1\n\"cap\": 2}", "hats.json(2): error ASSET: '\"' is invalid after a value")]
    [InlineData("[\"hat\", 7]", "hats.json(1): error ASSET: must contain a list of IDs")]
    public void AnErrorNamesTheLineOfAMistakeInADataFile(string json, string expectedError)
    {
        // The pattern in needed.txt makes the baker read hats.json as a source of IDs, which is
        // why the number 7 in a list is an error.
        _assets.AddFile("art/needed.txt", "ui/{hats.json}").AddFile("data/hats.json", json);

        var error = Assert.Throws<AssetException>(() => _assets.Bake());

        Assert.Contains(expectedError, Assert.Single(error.Errors), StringComparison.Ordinal);
    }

    [Fact]
    public void BakingFailsIfATranslationContainsASyntaxError()
    {
        // The closing brace is missing.
        _assets.AddFile("texts/de.json", "{\"play\": \"Spielen\"");

        Assert.Throws<AssetException>(() => _assets.Bake());
    }

    [Fact]
    public void ADataFileCanStartWithAByteOrderMark()
    {
        _assets.AddFile("art/needed.txt", "ui/{hats.json}").AddFile("data/hats.json", "\uFEFF[]");

        _assets.Bake();

        // The expected text has no byte order mark, so the mark must neither break the parsing nor
        // reach the reader.
        Assert.Equal("[]", Resources.ReadText("Data/hats"));
    }
}
