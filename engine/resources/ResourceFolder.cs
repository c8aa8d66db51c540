using System.Numerics;

namespace Nexo;

/// <summary>What a resource folder holds, listed when it is first needed.</summary>
internal sealed class ResourceFolder
{
    private readonly Lazy<(Dictionary<string, Sprite> Sprites, List<Texture> Textures)> _pictures;
    private Dictionary<string, string>? _files;

    public ResourceFolder(string path)
    {
        Path = path;
        _pictures = new Lazy<(Dictionary<string, Sprite>, List<Texture>)>(ReadPictures);
    }

    public string Path { get; }

    public IEnumerable<string> Names => Files.Keys;

    public Dictionary<string, Sprite> Sprites => _pictures.Value.Sprites;

    public List<Texture> Textures => _pictures.Value.Textures;

    private Dictionary<string, string> Files => _files ??= ListFiles();

    /// <summary>Lists the files once more when they are next needed.</summary>
    public void Refresh() => _files = null;

    /// <summary>The path as it is listed: the first folder in small letters.</summary>
    public static string Normal(string path)
    {
        var first = path.IndexOf('/', StringComparison.Ordinal);
        return first < 0 || !path.AsSpan(0, first).ContainsAnyInRange('A', 'Z') ? path : path[..first].ToLowerInvariant() + path[first..];
    }

    public string? Find(string path) => Files.GetValueOrDefault(Normal(path));

    private Dictionary<string, string> ListFiles()
    {
        var files = new Dictionary<string, string>(StringComparer.Ordinal);
        if (Directory.Exists(Path))
        {
            foreach (var file in Directory.EnumerateFiles(Path, "*", SearchOption.AllDirectories))
            {
                var name = System.IO.Path.GetRelativePath(Path, file).Replace('\\', '/');
                files[Normal(name[..^System.IO.Path.GetExtension(name).Length])] = file;
            }
        }

        return files;
    }

    private (Dictionary<string, Sprite> Sprites, List<Texture> Textures) ReadPictures()
    {
        var sprites = new Dictionary<string, Sprite>(StringComparer.Ordinal);
        var textures = new List<Texture>();
        foreach (var file in Files.Values.Where(f => f.EndsWith(".atlas", StringComparison.Ordinal)).Order(StringComparer.Ordinal))
        {
            var atlas = LockedFile.RetryWhileLocked(() => AtlasFile.Read(file));
            var pages = Array.ConvertAll(atlas.Pages, page => PageTexture(file, page));
            textures.AddRange(pages);
            foreach (var picture in atlas.Pictures)
            {
                sprites[picture.Name] = PictureSprite(picture, pages[picture.Page]);
            }
        }

        return (sprites, textures);
    }

    private static Texture PageTexture(string file, AtlasPage page)
    {
        var name = System.IO.Path.GetFileNameWithoutExtension(file);
        return new Texture(page.Width, page.Height, () => ReadPixels(file, page.Full, page.Width, page.Height))
        {
            Name = name,
            Half = new Texture(page.Width / 2, page.Height / 2, () => ReadPixels(file, page.Half, page.Width / 2, page.Height / 2))
            {
                Name = name,
            },
        };
    }

    private static byte[] ReadPixels(string file, (long Start, int Length) block, int width, int height) =>
        LockedFile.RetryWhileLocked(() => AtlasFile.ReadPixels(file, block, width, height));

    private static Sprite PictureSprite(AtlasPicture picture, Texture page)
    {
        var whole = new Vector2(page.Width, page.Height);
        var corner = picture.Corner / whole;
        var size = picture.Size / whole;
        return new Sprite(page, new Rect(corner.X, corner.Y, size.X, size.Y), picture.Pivot)
        {
            Name = picture.Name,
            Size = picture.Size,
            Border = picture.Border,
        };
    }
}
