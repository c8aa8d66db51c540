namespace Bake;

/// <summary>Files that the program reads as they are. Pages (".md") are for people.</summary>
internal sealed class Copies : IAssetKind
{
    public IEnumerable<string> Bake(string source, string target)
    {
        var names = new Dictionary<string, string>(StringComparer.Ordinal);
        var files = Directory.GetFiles(source, "*", SearchOption.AllDirectories).Where(static f => !f.EndsWith(".md", StringComparison.Ordinal));
        foreach (var file in files.Order(StringComparer.Ordinal))
        {
            var path = Path.GetRelativePath(source, file);
            if (!names.TryAdd(Path.ChangeExtension(path, null), path))
            {
                throw new AssetException(file, $"the program could not tell it from '{names[Path.ChangeExtension(path, null)]}', as endings do not count");
            }

            var copy = Path.Combine(target, path);
            Bakery.WriteIfChanged(copy, File.ReadAllBytes(file));
            yield return copy;
        }
    }
}
