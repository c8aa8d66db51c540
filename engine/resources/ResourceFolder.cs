/*
 * Indexes the files below one folder by extensionless path and builds sprites from the atlas files
 * among them. Both results are made on first use: the index by walking the folder, the images by
 * reading each atlas file that the index holds. Discarding the index affects later lookups only,
 * since images that were already built stay as they are. Building the images reads just the atlas
 * descriptions, while pixel blocks are read through callbacks handed to the textures.
 */
using System.Numerics;

namespace Nexo;

/// <summary>The files and sprites of a resource folder. They are listed when they are first needed.</summary>
internal sealed class ResourceFolder
{
    /// <summary>
    /// Lazy runs ReadImages once, even with several threads, and also keeps an exception, which
    /// each later access throws again.
    /// </summary>
    private readonly Lazy<(Dictionary<string, Sprite> Sprites, List<Texture> Textures)> _images;
    private Dictionary<string, string>? _files;

    public ResourceFolder(string path)
    {
        Path = path;
        _images = new Lazy<(Dictionary<string, Sprite>, List<Texture>)>(ReadImages);
    }

    public string Path { get; }

    public IEnumerable<string> Names => Files.Keys;

    public Dictionary<string, Sprite> Sprites => _images.Value.Sprites;

    public List<Texture> Textures => _images.Value.Textures;

    private Dictionary<string, string> Files => _files ??= ListFiles();

    /// <summary>Discards the list of files, so that it is created again when it is next needed.</summary>
    public void Refresh() => _files = null;

    /// <summary>Converts the first folder of a path to lower case, like the paths in the list of files.</summary>
    public static string NormalizePath(string path)
    {
        // "Data/Player" becomes "data/Player". A path without a slash has no first folder and is
        // returned unchanged.
        var firstFolderLength = path.IndexOf('/', StringComparison.Ordinal);
        if (firstFolderLength < 0 || !path.AsSpan(0, firstFolderLength).ContainsAnyInRange('A', 'Z'))
        {
            return path;
        }

        return path[..firstFolderLength].ToLowerInvariant() + path[firstFolderLength..];
    }

    public string? Find(string path) => Files.GetValueOrDefault(NormalizePath(path));

    private Dictionary<string, string> ListFiles()
    {
        var files = new Dictionary<string, string>(StringComparer.Ordinal);
        if (!Directory.Exists(Path))
        {
            return files;
        }

        foreach (var file in Directory.EnumerateFiles(Path, "*", SearchOption.AllDirectories))
        {
            var relativePath = System.IO.Path.GetRelativePath(Path, file).Replace('\\', '/');
            var extension = System.IO.Path.GetExtension(relativePath);
            // "Data/player.json" is stored as "data/player". Files that differ only in their
            // extension share this key, and the one enumerated last stays.
            files[NormalizePath(relativePath[..^extension.Length])] = file;
        }

        return files;
    }

    private (Dictionary<string, Sprite> Sprites, List<Texture> Textures) ReadImages()
    {
        var sprites = new Dictionary<string, Sprite>(StringComparer.Ordinal);
        var textures = new List<Texture>();
        var atlasFiles = Files.Values.Where(static file => file.EndsWith(".atlas", StringComparison.Ordinal));
        // Sorting makes the result independent of the enumeration order: if two atlases contain
        // the same sprite name, the one with the later path wins.
        foreach (var file in atlasFiles.Order(StringComparer.Ordinal))
        {
            var atlas = LockedFile.RetryWhileLocked(() => AtlasFile.Read(file));
            var pages = Array.ConvertAll(atlas.Pages, page => CreatePageTexture(file, page));
            textures.AddRange(pages);
            foreach (var sprite in atlas.Sprites)
            {
                sprites[sprite.Name] = CreateSprite(sprite, pages[sprite.Page]);
            }
        }

        return (sprites, textures);
    }

    private static Texture CreatePageTexture(string file, AtlasPage page)
    {
        var name = System.IO.Path.GetFileNameWithoutExtension(file);
        // Integer division rounds down, so a page 1025 pixels wide has a half-size width of 512.
        var halfWidth = page.Width / 2;
        var halfHeight = page.Height / 2;
        return new Texture(page.Width, page.Height, () => ReadPixels(file, page.FullSizePixels, page.Width, page.Height))
        {
            Name = name,
            HalfSizeVersion = new Texture(halfWidth, halfHeight, () => ReadPixels(file, page.HalfSizePixels, halfWidth, halfHeight))
            {
                Name = name,
            },
        };
    }

    private static byte[] ReadPixels(string file, (long Start, int Length) block, int width, int height) =>
        LockedFile.RetryWhileLocked(() => AtlasFile.ReadPixels(file, block, width, height));

    private static Sprite CreateSprite(AtlasSprite atlasSprite, Texture page)
    {
        // Dividing by the page size turns pixels into fractions of the page: on a 1024 x 512 page,
        // the corner (256, 128) becomes (0.25, 0.25). The sprite's own size stays in pixels.
        var pageSize = new Vector2(page.Width, page.Height);
        var corner = atlasSprite.UpperLeft / pageSize;
        var size = atlasSprite.Size / pageSize;
        return new Sprite(page, new Rect(corner.X, corner.Y, size.X, size.Y), atlasSprite.Pivot)
        {
            Name = atlasSprite.Name,
            Size = atlasSprite.Size,
            Border = atlasSprite.Border,
        };
    }
}
