/*
 * Copies a folder tree file by file while the caller enumerates the result, so nothing is written
 * until then. Each returned path marks a file that Bakery must not delete as a leftover.
 */
namespace Bake;

/// <summary>Copies files that the program reads unchanged. Markdown files are documentation and are left out.</summary>
internal sealed class Copies : IAssetKind
{
    public IEnumerable<string> Bake(string source, string target)
    {
        var names = new Dictionary<string, string>(StringComparer.Ordinal);
        var files = Directory.GetFiles(source, "*", SearchOption.AllDirectories).Where(static f => !f.EndsWith(".md", StringComparison.Ordinal));
        foreach (var file in files.Order(StringComparer.Ordinal))
        {
            var path = Path.GetRelativePath(source, file);
            // Only the last ending is dropped: "a.txt" and "a.json" collide, "a.b.txt" and "a.txt"
            // do not.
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
