namespace Nexo;

/// <summary>Loads the images, text, sounds and data that belong to the program.</summary>
/// <remarks>
/// Paths have no file extension, such as "Data/player", and the case of the first folder is ignored. Only files that were found in the
/// resource folder can be loaded, so a path can never lead outside this folder. Call <see cref="Refresh"/> to find new files.
/// </remarks>
public static class Resources
{
    private static readonly string DefaultFolder = Path.Combine(AppContext.BaseDirectory, "assets");
    private static ResourceFolder _files = new(DefaultFolder);

    static Resources() => StaticState.OnReset(Reset);

    /// <summary>The path of the resource folder. The default is "assets" next to the program.</summary>
    public static string Folder
    {
        get => _files.Path;
        set => _files = new ResourceFolder(value);
    }

    /// <summary>Updates the list of files, to find files that have been added. Sprites are not loaded again.</summary>
    public static void Refresh() => _files.Refresh();

    /// <summary>The names of all sprites.</summary>
    public static IReadOnlyCollection<string> SpriteNames => _files.Sprites.Keys;

    /// <summary>Returns the sorted paths of all files whose paths start with a prefix, such as "sound/effects/".</summary>
    public static IEnumerable<string> FindFiles(string prefix) =>
        _files.Names.Where(name => name.StartsWith(prefix, StringComparison.Ordinal)).Order(StringComparer.Ordinal);

    /// <summary>Returns a sprite, or null if it does not exist.</summary>
    public static Sprite? FindSprite(string path) => _files.Sprites.GetValueOrDefault(ResourceFolder.NormalizePath(path));

    /// <summary>Returns the content of a text file, or null if the file does not exist.</summary>
    public static string? ReadText(string path) => _files.Find(path) is { } file ? AtomicFile.ReadText(file) : null;

    /// <summary>Returns the content of a binary file, or null if the file does not exist.</summary>
    public static byte[]? ReadBytes(string path) => _files.Find(path) is { } file ? AtomicFile.ReadBytes(file) : null;

    /// <summary>Loads a sound, or returns null if the file does not exist. The clip is not cached.</summary>
    public static AudioClip? LoadSound(string path) => _files.Find(path) is { } file ? AudioClip.Load(file) : null;

    /// <summary>Reads a new object from a JSON file, or returns null if the file does not exist.</summary>
    public static T? ReadData<T>(string path)
        where T : class => ReadText(path) is { } json ? RecordJson.Read<T>(json) : null;

    /// <summary>Loads the pixels of atlas pages in the background, so that the game does not have to wait for them later.</summary>
    /// <param name="usesHalfSize">Whether to load the half-size pages, which are used in small windows.</param>
    /// <param name="atlasNames">The names of the atlases to load, or none to load all.</param>
    public static Task Preload(bool usesHalfSize, params string[] atlasNames)
    {
        var textures = _files.Textures.Where(texture => atlasNames.Length == 0 || atlasNames.Contains(texture.Name));
        return Task.Run(() => Parallel.ForEach(textures, texture =>
        {
            // Reading this property loads the pixels.
            _ = usesHalfSize ? texture.HalfSizeVersion!.Pixels : texture.Pixels;
        }));
    }

    private static void Reset()
    {
        if (_files.Path != DefaultFolder)
        {
            _files = new ResourceFolder(DefaultFolder);
        }
    }
}
