using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Nexo;

namespace Bake;

/// <summary>
/// Bakes each folder of SVG files into an atlas. All sprites can use elements of the folder "shared", which has no atlas of its own.
/// </summary>
internal sealed class Pictures : IAssetKind
{
    private const string Shared = "shared";

    public IEnumerable<string> Bake(string source, string target)
    {
        var folders = Read(source);
        foreach (var (folder, pictures) in folders)
        {
            var atlas = Path.Combine(target, folder + ".atlas");
            var key = KeyOf(pictures);
            if (!IsUpToDate(atlas, key))
            {
                var (pages, places) = Atlas.Make(pictures);
                Bakery.Write(atlas, stream => AtlasFile.Write(stream, key, pages, places));
            }

            yield return atlas;
        }
    }

    /// <summary>Reads all sprites, grouped by top-level folder and sorted by name.</summary>
    public static SortedDictionary<string, List<Picture>> Read(string source)
    {
        var files = Directory.GetFiles(source, "*.svg", SearchOption.AllDirectories).Order(StringComparer.Ordinal).ToArray();
        var shared = SharedParts.Read(files.Where(f => NameOf(source, f).StartsWith(Shared + "/", StringComparison.Ordinal)));
        var pictures = Each(
            files.Where(f => !NameOf(source, f).StartsWith(Shared + "/", StringComparison.Ordinal)),
            file => PictureFile.Read(file, NameOf(source, file), shared)).SelectMany(p => p);

        var folders = new SortedDictionary<string, List<Picture>>(StringComparer.Ordinal);
        var names = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var picture in pictures.OrderBy(p => p.Name, StringComparer.Ordinal))
        {
            if (!names.TryAdd(picture.Name, picture.File))
            {
                throw new AssetException(picture.File, $"the picture '{picture.Name}' is also in '{names[picture.Name]}'");
            }

            var folder = picture.Name.Split('/')[0];
            if (!folders.TryGetValue(folder, out var list))
            {
                folders[folder] = list = [];
            }

            list.Add(picture);
        }

        var missing = NeededPictures.Faults(source, names.Keys).ToArray();
        return missing.Length == 0 ? folders : throw new AssetException(missing);
    }

    /// <summary>Processes all items in parallel. If items fail, throws a single exception with the errors of all of them.</summary>
    public static TResult[] Each<T, TResult>(IEnumerable<T> items, Func<T, TResult> work)
    {
        var results = items.AsParallel().AsOrdered().Select(item =>
        {
            try
            {
                return (Result: work(item), Faults: (IReadOnlyList<string>)[]);
            }
            catch (AssetException e)
            {
                return (Result: default(TResult)!, e.Faults);
            }
        }).ToArray();
        var faults = results.SelectMany(r => r.Faults).ToArray();
        return faults.Length == 0 ? Array.ConvertAll(results, r => r.Result) : throw new AssetException(faults);
    }

    private static string NameOf(string source, string file) => Path.ChangeExtension(Path.GetRelativePath(source, file), null).Replace('\\', '/');

    private static bool IsUpToDate(string atlas, string key)
    {
        try
        {
            return File.Exists(atlas) && AtlasFile.Read(atlas).Key == key;
        }
        catch (Exception e) when (e is InvalidDataException or IOException or ArgumentException)
        {
            return false;
        }
    }

    /// <summary>Computes a hash of the sprites and of the baker's version. The atlas is rebuilt if the hash has changed.</summary>
    private static string KeyOf(List<Picture> pictures)
    {
        var all = new StringBuilder(typeof(Pictures).Module.ModuleVersionId.ToString());
        foreach (var picture in pictures)
        {
            all.Append(CultureInfo.InvariantCulture, $"{picture.Name} {picture.Pivot} {picture.Border} {picture.Svg}");
        }

        return Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(all.ToString())));
    }
}
