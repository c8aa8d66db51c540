/*
 * Turns a folder tree of SVG files into one atlas file per top-level folder. Bake gets the grouped
 * drawings from ReadDrawings, compares a hash of each group with the key stored in the existing
 * atlas, and packs and writes the group only if they differ. ReadDrawings reads the shared
 * definitions before the sprites, which need them, and converts the files through
 * ConvertInParallel so that errors are reported together. Bake is an iterator, so this work
 * happens while the caller enumerates the result.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Nexo;

namespace Bake;

/// <summary>
/// Bakes each folder of SVG files into an atlas. All sprites can use elements of the folder "shared", which has no atlas of its own.
/// </summary>
internal sealed class AtlasBaker : IAssetBaker
{
    private const string SharedFolder = "shared/";

    public IEnumerable<string> Bake(string source, string target)
    {
        foreach (var (folder, drawings) in ReadDrawings(source))
        {
            var atlas = Path.Combine(target, folder + ".atlas");
            var contentHash = ComputeContentHash(drawings);
            // The hash is written into the atlas as its key, which is what the next run compares.
            if (!IsUpToDate(atlas, contentHash))
            {
                var (pages, sprites) = AtlasPacker.Pack(drawings);
                ResourceBaker.WriteAtomically(atlas, stream => AtlasFile.Write(stream, contentHash, pages, sprites));
            }

            // Unchanged atlases are returned too, because ResourceBaker deletes files in the
            // target folder that no baker has returned.
            yield return atlas;
        }
    }

    /// <summary>Reads all sprites, grouped by top-level folder and sorted by name.</summary>
    public static SortedDictionary<string, List<SpriteDrawing>> ReadDrawings(string sourceFolder)
    {
        var files = Directory.GetFiles(sourceFolder, "*.svg", SearchOption.AllDirectories).Order(StringComparer.Ordinal).ToArray();
        // The slash at the end of the prefix keeps a folder such as "shared-icons" out of this
        // selection.
        var sharedFiles = Array.FindAll(
            files, file => GetSpriteName(sourceFolder, file).StartsWith(SharedFolder, StringComparison.Ordinal));
        var sharedDefinitions = SvgDefinitions.Read(sharedFiles);
        var drawings = ConvertInParallel(
                files.Except(sharedFiles),
                file => SpriteFile.Read(file, GetSpriteName(sourceFolder, file), sharedDefinitions))
            .SelectMany(static drawingsInFile => drawingsInFile);

        var drawingsByFolder = new SortedDictionary<string, List<SpriteDrawing>>(StringComparer.Ordinal);
        var filesByName = new Dictionary<string, string>(StringComparer.Ordinal);
        // Sorting by name gives the content hash and the packer a stable order. It also puts equal
        // names side by side, and the later one is reported as the duplicate.
        foreach (var drawing in drawings.OrderBy(static drawing => drawing.Name, StringComparer.Ordinal))
        {
            if (!filesByName.TryAdd(drawing.Name, drawing.File))
            {
                throw new AssetException(drawing.File, $"the picture '{drawing.Name}' is also in '{filesByName[drawing.Name]}'");
            }

            // A file directly in the source folder has no slash in its name, so "icon.svg" forms a
            // group of its own and becomes "icon.atlas".
            var folder = drawing.Name.Split('/')[0];
            if (!drawingsByFolder.TryGetValue(folder, out var folderDrawings))
            {
                folderDrawings = [];
                drawingsByFolder.Add(folder, folderDrawings);
            }

            folderDrawings.Add(drawing);
        }

        // This check needs the names from all folders, so it can only run after the loop.
        var errors = RequiredSprites.FindMissing(sourceFolder, filesByName.Keys).ToArray();
        return errors.Length == 0 ? drawingsByFolder : throw new AssetException(errors);
    }

    /// <summary>
    /// Converts all items in parallel. If some of them fail, the others are still converted, and then a single exception with all errors is
    /// thrown.
    /// </summary>
    public static TResult[] ConvertInParallel<T, TResult>(IEnumerable<T> items, Func<T, TResult> convert)
    {
        // AsOrdered keeps results and error messages in the order of the items, whichever finishes
        // first.
        var results = items.AsParallel().AsOrdered().Select(item =>
        {
            try
            {
                return (Value: convert(item), Errors: (IReadOnlyList<string>)[]);
            }
            catch (AssetException e)
            {
                // The default value is never returned when there are errors, because the exception
                // below replaces the whole result. Exceptions of other types are not collected
                // here.
                return (Value: default(TResult)!, Errors: e.Errors);
            }
        }).ToArray();

        var errors = results.SelectMany(static result => result.Errors).ToArray();
        return errors.Length == 0 ? Array.ConvertAll(results, static result => result.Value) : throw new AssetException(errors);
    }

    /// <summary>
    /// For the source "art", the file "art/crops/wheat.svg" becomes "crops/wheat". Backslashes are
    /// replaced so that names are the same on Windows.
    /// </summary>
    private static string GetSpriteName(string source, string file) =>
        Path.ChangeExtension(Path.GetRelativePath(source, file), null).Replace('\\', '/');

    private static bool IsUpToDate(string atlas, string contentHash)
    {
        try
        {
            return File.Exists(atlas) && AtlasFile.Read(atlas).Key == contentHash;
        }
        catch (Exception e) when (e is InvalidDataException or IOException or ArgumentException)
        {
            // An atlas that cannot be read counts as outdated, so it is rebuilt instead of
            // stopping the build.
            return false;
        }
    }

    /// <summary>Computes a hash of the sprites and of the baker's version. The atlas is rebuilt if the hash has changed.</summary>
    private static string ComputeContentHash(List<SpriteDrawing> drawings)
    {
        // The module's version ID is part of the hash, so a changed baker also rebuilds atlases
        // whose drawings are the same.
        var content = new StringBuilder(typeof(AtlasBaker).Module.ModuleVersionId.ToString());
        foreach (var drawing in drawings)
        {
            content.Append(CultureInfo.InvariantCulture, $"{drawing.Name} {drawing.Pivot} {drawing.Border} {drawing.Svg}");
        }

        return Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(content.ToString())));
    }
}
