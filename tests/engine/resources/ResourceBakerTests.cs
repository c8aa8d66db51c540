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
        var names = Enumerable.Range(0, 100).Select(static i => $"orders-{i}.json").Order(StringComparer.Ordinal).ToArray();
        Array.ForEach(names, name => _assets.AddFile("data/" + name, name));

        Parallel.For(0, 8, _ => ResourceBaker.Bake(_assets.SourceFolder, _assets.BakedFolder));

        var bakedNames = Directory.GetFiles(_assets.BakedFolder, "*", SearchOption.AllDirectories).Select(Path.GetFileName);
        Assert.Equal(names, bakedNames.Order(StringComparer.Ordinal));
    }
}
