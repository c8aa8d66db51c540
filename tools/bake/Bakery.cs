namespace Bake;

/// <summary>One kind of asset: how the files of a folder of assets become resources of the program.</summary>
internal interface IAssetKind
{
    /// <summary>Makes what is out of date below the target and names every file that now belongs there.</summary>
    IEnumerable<string> Bake(string source, string target);
}

/// <summary>Makes the program's resource folder: each folder of assets in the way of its kind.</summary>
internal static class Bakery
{
    private static readonly Dictionary<string, IAssetKind> Kinds = new(StringComparer.Ordinal)
    {
        ["art"] = new Pictures(),
        ["localization"] = new Texts(),
        ["sound"] = new Sounds(),
    };

    private static readonly IAssetKind Other = new Copies();

    public static void Bake(string assets, string target)
    {
        if (!Directory.Exists(assets))
        {
            throw new AssetException(assets, "there is no such folder of assets");
        }

        using var turn = Turn.Await(target);
        var wanted = new HashSet<string>(StringComparer.Ordinal);
        foreach (var folder in Directory.GetDirectories(assets).Order(StringComparer.Ordinal))
        {
            var name = Path.GetFileName(folder);
            wanted.UnionWith(Kinds.GetValueOrDefault(name, Other).Bake(folder, Path.Combine(target, name)));
        }

        RemoveOthers(target, wanted);
    }

    /// <summary>Writes aside and renames: a program that runs, or a hard link elsewhere, keeps the old file whole.</summary>
    public static void Write(string path, Action<Stream> write)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var aside = path + ".new";
        using (var stream = File.Create(aside))
        {
            write(stream);
        }

        File.Move(aside, path, true);
    }

    /// <summary>Writes a file unless it has that content already, so that nothing later in the build is done again for it.</summary>
    public static void WriteIfChanged(string path, byte[] content)
    {
        if (!File.Exists(path) || !File.ReadAllBytes(path).AsSpan().SequenceEqual(content))
        {
            Write(path, stream => stream.Write(content));
        }
    }

    private static void RemoveOthers(string target, HashSet<string> wanted)
    {
        if (!Directory.Exists(target))
        {
            return;
        }

        foreach (var file in Directory.GetFiles(target, "*", SearchOption.AllDirectories).Where(f => !wanted.Contains(f)))
        {
            File.Delete(file);
        }
    }
}
