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
        var fileNames = Enumerable.Range(0, 100).Select(static i => $"orders-{i}.json").Order(StringComparer.Ordinal).ToArray();
        Array.ForEach(fileNames, fileName => _assets.AddFile("data/" + fileName, content: fileName));

        Parallel.For(0, 8, _ => ResourceBaker.Bake(_assets.SourceFolder, _assets.BakedFolder));

        var bakedFileNames = Directory.GetFiles(_assets.BakedFolder, "*", SearchOption.AllDirectories).Select(Path.GetFileName);
        Assert.Equal(fileNames, bakedFileNames.Order(StringComparer.Ordinal));
    }
}
