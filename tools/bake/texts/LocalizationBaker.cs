using System.Text;
using System.Text.RegularExpressions;
using Quenza.Content.QLocalization;

namespace Bake;

/// <summary>
/// Converts translations into the packages that the publisher's localization service reads, and writes the manifest that lists them.
/// </summary>
/// <remarks>
/// Each bundle is a folder with a file for each language, such as "de_DE.txt", with lines such as "date = {d}. {M}".
/// </remarks>
internal sealed partial class LocalizationBaker : IAssetBaker
{
    /// <summary>The language from which all others are translated. Translations must have exactly the same keys.</summary>
    private const string OriginalLanguage = "en_US";

    public IEnumerable<string> Bake(string source, string target)
    {
        var manifest = new StringBuilder();
        foreach (var folder in Directory.GetDirectories(source).Order(StringComparer.Ordinal))
        {
            var bundle = Path.GetFileName(folder);
            var requiredKeys = TranslationFile.Read(Path.Combine(folder, $"{OriginalLanguage}.txt")).Texts.Keys.ToArray();
            foreach (var path in Directory.GetFiles(folder, "*.txt").Order(StringComparer.Ordinal))
            {
                var translation = TranslationFile.Read(path);
                translation.RequireKeys(requiredKeys);
                var package = Path.Combine(target, bundle, $"{Path.GetFileNameWithoutExtension(path)}.package");
                ResourceBaker.WriteIfChanged(package, CreatePackage(bundle, translation.Texts));
                yield return package;
            }

            manifest.Append("Localization/").Append(bundle).Append('\n');
        }

        var manifestPath = Path.Combine(target, "manifest.txt");
        ResourceBaker.WriteIfChanged(manifestPath, Encoding.UTF8.GetBytes(manifest.ToString()));
        yield return manifestPath;
    }

    private static byte[] CreatePackage(string bundleName, IReadOnlyDictionary<string, string> texts)
    {
        var package = new LocPackage();
        var bundle = new LocBundle();
        package.Bundles.Add(bundleName, bundle);
        foreach (var (key, text) in texts)
        {
            var numbersByName = new OrderedDictionary<string, int>();

            // Packages contain numbered placeholders, so each name is replaced with its number.
            var numberedText = PlaceholderPattern().Replace(text, placeholder =>
            {
                var name = placeholder.Groups[1].Value;
                numbersByName.TryAdd(name, numbersByName.Count);
                return $"{{{numbersByName[name]}}}";
            });
            bundle.Strings.Add(key, new LocString { Value = package.AddStringData(numberedText), NamedParameters = numbersByName });
        }

        var stream = new MemoryStream();
        PackageWriter.Write(package, stream);
        return stream.ToArray();
    }

    /// <summary>
    /// Matches named placeholders such as "{name}". In packages, placeholders are numbered, and the name of each number is stored
    /// separately.
    /// </summary>
    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex PlaceholderPattern();
}
