/*
 * Checks that eight simultaneous bakes into one target folder finish without an exception and
 * leave one baked file for each source file.
 */
using Bake;
using Xunit;

namespace Nexo.Tests;

public sealed class BakeryTests : IDisposable
{
    private readonly AssetFolder _assets = new();

    public void Dispose() => _assets.Dispose();

    [Fact]
    public void Builds_at_once_bake_one_folder_in_turns()
    {
        // Both lists are sorted ordinally, because the order of GetFiles is not guaranteed.
        var names = Enumerable.Range(0, 100).Select(static i => $"orders-{i}.json").Order(StringComparer.Ordinal).ToArray();
        Array.ForEach(names, name => _assets.With("data/" + name, name));

        Parallel.For(0, 8, _ => ResourceBaker.Bake(_assets.Source, _assets.Target));

        Assert.Equal(names, Directory.GetFiles(_assets.Target, "*", SearchOption.AllDirectories).Select(Path.GetFileName).Order(StringComparer.Ordinal));
    }
}
