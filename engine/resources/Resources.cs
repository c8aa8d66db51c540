namespace Nexo;

/// <summary>
/// Pictures, texts, sounds and data that come with the program, by path without ending, such as "Data/player". The first folder may be
/// written in any case. Only what stands in the resource folder when it is first asked is known, so no path leads out of it;
/// <see cref="Refresh"/> looks again.
/// </summary>
public static class Resources
{
    private static readonly string Standard = Path.Combine(AppContext.BaseDirectory, "assets");
    private static ResourceFolder _files = new(Standard);

    static Resources() => ProcessState.OnReset(Reset);

    /// <summary>Where the resources lie; "assets" beside the program.</summary>
    public static string Folder
    {
        get => _files.Path;
        set => _files = new ResourceFolder(value);
    }

    /// <summary>Finds the files that have come since. Pictures stay as they were read.</summary>
    public static void Refresh() => _files.Refresh();

    /// <summary>The names of all baked pictures.</summary>
    public static IReadOnlyCollection<string> SpriteNames => _files.Sprites.Keys;

    /// <summary>The paths of all files in a folder, such as "sound/effects/".</summary>
    public static IEnumerable<string> FilesIn(string folder) =>
        _files.Names.Where(name => name.StartsWith(folder, StringComparison.Ordinal)).Order(StringComparer.Ordinal);

    /// <summary>A baked picture, or none.</summary>
    public static Sprite? Sprite(string path) => _files.Sprites.GetValueOrDefault(ResourceFolder.Normal(path));

    /// <summary>A text or data file, or none.</summary>
    public static string? Text(string path) => _files.Find(path) is { } file ? AtomicFile.ReadText(file) : null;

    /// <summary>The content of a file, or none.</summary>
    public static byte[]? Bytes(string path) => _files.Find(path) is { } file ? AtomicFile.ReadBytes(file) : null;

    /// <summary>A recorded sound, or none. Whoever plays it often keeps it.</summary>
    public static AudioClip? Sound(string path) => _files.Find(path) is { } file ? AudioClip.Load(file) : null;

    /// <summary>A new object from a JSON file, or none.</summary>
    public static T? Data<T>(string path)
        where T : class => Text(path) is { } json ? RecordJson.Read<T>(json) : null;

    /// <summary>Reads pictures in the background, so that none is waited for later. Small windows show the half size.</summary>
    /// <param name="folders">Those to read; all when there are none.</param>
    public static Task Preload(bool half, params string[] folders)
    {
        var textures = _files.Textures.Where(texture => folders.Length == 0 || folders.Contains(texture.Name));
        return Task.Run(() => Parallel.ForEach(textures, texture => _ = (half ? texture.Half! : texture).Pixels));
    }

    private static void Reset()
    {
        if (_files.Path != Standard)
        {
            _files = new ResourceFolder(Standard);
        }
    }
}
