namespace Bake;

/// <summary>Converts the files of an asset folder into the program's resources.</summary>
internal interface IAssetBaker
{
    /// <summary>
    /// Converts the source files that have changed, and writes the results to the target folder. Returns the paths of all results,
    /// including unchanged ones.
    /// </summary>
    IEnumerable<string> Bake(string source, string target);
}

/// <summary>Builds the program's resource folder by baking each asset folder according to its type, and deletes obsolete files.</summary>
internal static class ResourceBaker
{
    private static readonly Dictionary<string, IAssetBaker> BakersByFolder = new(StringComparer.Ordinal)
    {
        ["art"] = new AtlasBaker(),
        ["localization"] = new LocalizationBaker(),
        ["sound"] = new SoundBaker(),
    };

    private static readonly IAssetBaker DefaultBaker = new FileCopier();

    public static void Bake(string assets, string target)
    {
        if (!Directory.Exists(assets))
        {
            throw new AssetException(assets, "this folder of assets does not exist");
        }

        using var buildLock = BuildLock.Acquire(target);
        var bakedFiles = new HashSet<string>(StringComparer.Ordinal);
        foreach (var folder in Directory.GetDirectories(assets).Order(StringComparer.Ordinal))
        {
            var name = Path.GetFileName(folder);
            var baker = BakersByFolder.GetValueOrDefault(name, DefaultBaker);
            bakedFiles.UnionWith(baker.Bake(folder, Path.Combine(target, name)));
        }

        DeleteObsoleteFiles(target, bakedFiles);
    }

    /// <summary>
    /// Writes to a temporary file and then renames it, so that a running program or a hard link keeps the complete old file.
    /// </summary>
    public static void WriteAtomically(string path, Action<Stream> write)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var temporaryPath = path + ".new";
        using (var stream = File.Create(temporaryPath))
        {
            write(stream);
        }

        File.Move(temporaryPath, path, overwrite: true);
    }

    /// <summary>Writes a file only if its content has changed, so that later build steps are not repeated.</summary>
    public static void WriteIfChanged(string path, byte[] content)
    {
        if (!File.Exists(path) || !File.ReadAllBytes(path).AsSpan().SequenceEqual(content))
        {
            WriteAtomically(path, stream => stream.Write(content));
        }
    }

    private static void DeleteObsoleteFiles(string target, HashSet<string> bakedFiles)
    {
        if (!Directory.Exists(target))
        {
            return;
        }

        var obsoleteFiles = Directory.GetFiles(target, "*", SearchOption.AllDirectories).Where(file => !bakedFiles.Contains(file));
        foreach (var file in obsoleteFiles)
        {
            File.Delete(file);
        }
    }
}
