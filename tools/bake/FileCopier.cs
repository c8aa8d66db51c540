/*
 * Checks and copies a folder tree lazily: each file is handled only when the caller asks for the
 * next path, so an error leaves the earlier copies in place.
 */
namespace Bake;

/// <summary>
/// Copies asset files that need no conversion, and verifies the syntax of JSON files. Markdown files are documentation and are skipped.
/// </summary>
internal sealed class FileCopier : IAssetBaker
{
    public IEnumerable<string> Bake(string source, string target)
    {
        var pathsByName = new Dictionary<string, string>(StringComparer.Ordinal);
        var files = Directory.GetFiles(source, "*", SearchOption.AllDirectories)
            .Where(static file => !file.EndsWith(".md", StringComparison.Ordinal))
            .Order(StringComparer.Ordinal);
        // The ordinal order makes it predictable which of two files with the same name is
        // reported.
        foreach (var file in files)
        {
            var path = Path.GetRelativePath(source, file);
            var name = Path.ChangeExtension(path, null);
            if (!pathsByName.TryAdd(name, path))
            {
                throw new AssetException(
                    file, $"the name is already used by '{pathsByName[name]}', because the program ignores file extensions");
            }

            if (path.EndsWith(".json", StringComparison.Ordinal))
            {
                // Parsed only for the exception that a syntax error or repeated name raises. The
                // copy below takes the file's original bytes.
                JsonFile.Read(file).Dispose();
            }

            var copy = Path.Combine(target, path);
            ResourceBaker.WriteIfChanged(copy, File.ReadAllBytes(file));
            yield return copy;
        }
    }
}
