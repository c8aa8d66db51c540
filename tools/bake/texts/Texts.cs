using System.Text;
using System.Text.RegularExpressions;
using Quenza.Content.QLocalization;

namespace Bake;

/// <summary>
/// Texts in several languages: a folder for each bundle and in it a file for each language, "de_DE.txt" with lines like "date = {d}. {M}".
/// They become the packages that the publisher's translator reads, and the manifest that lists them.
/// </summary>
internal sealed partial class Texts : IAssetKind
{
    /// <summary>The language that says which texts there are.</summary>
    private const string Original = "en_US";

    public IEnumerable<string> Bake(string source, string target)
    {
        var manifest = new StringBuilder();
        foreach (var folder in Directory.GetDirectories(source).Order(StringComparer.Ordinal))
        {
            var bundle = Path.GetFileName(folder);
            var keys = TextFile.Read(Path.Combine(folder, $"{Original}.txt")).Texts.Keys;
            foreach (var path in Directory.GetFiles(folder, "*.txt").Order(StringComparer.Ordinal))
            {
                var file = TextFile.Read(path);
                file.DemandKeys([.. keys]);
                var package = Path.Combine(target, bundle, $"{Path.GetFileNameWithoutExtension(path)}.package");
                Bakery.WriteIfChanged(package, Pack(bundle, file.Texts));
                yield return package;
            }

            manifest.Append("Localization/").Append(bundle).Append('\n');
        }

        var list = Path.Combine(target, "manifest.txt");
        Bakery.WriteIfChanged(list, Encoding.UTF8.GetBytes(manifest.ToString()));
        yield return list;
    }

    private static byte[] Pack(string bundleName, IReadOnlyDictionary<string, string> texts)
    {
        var package = new LocPackage();
        var bundle = new LocBundle();
        package.Bundles.Add(bundleName, bundle);
        foreach (var (key, text) in texts)
        {
            var names = new OrderedDictionary<string, int>();
            var numbered = Placeholder().Replace(text, place =>
            {
                names.TryAdd(place.Groups[1].Value, names.Count);
                return $"{{{names[place.Groups[1].Value]}}}";
            });
            bundle.Strings.Add(key, new LocString { Value = package.AddStringData(numbered), NamedParameters = names });
        }

        var stream = new MemoryStream();
        PackageWriter.Write(package, stream);
        return stream.ToArray();
    }

    /// <summary>Packages know only numbered placeholders, and which name each number has.</summary>
    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex Placeholder();
}
