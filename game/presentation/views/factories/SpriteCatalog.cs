using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Finds sprites by their naming scheme: folder, ID, level and part.</summary>
internal static class SpriteCatalog
{
    /// <summary>
    /// Returns the IDs of the sprites in a folder whose names consist of an ID and the given ending. The IDs are sorted, except that
    /// <paramref name="first"/> is always the first one.
    /// </summary>
    /// <param name="first">The ID that is returned first. Its sprites are used for unknown IDs.</param>
    public static IEnumerable<string> FindIds(string folder, string ending, string first) => Resources.SpriteNames
        .Where(name => name.StartsWith(folder, StringComparison.Ordinal) && name.EndsWith(ending, StringComparison.Ordinal))
        .Select(name => name[folder.Length..^ending.Length])
        .Where(static id => !id.Contains('-', StringComparison.Ordinal))
        .OrderBy(id => id != first)
        .ThenBy(static id => id, StringComparer.Ordinal);

    /// <summary>Returns the sprites of all levels, starting with level 1.</summary>
    public static Sprite[] GetLevelSprites(string path, string ending = "")
    {
        var sprites = new List<Sprite>();
        while (Resources.FindSprite($"{path}-{sprites.Count + 1}{ending}") is { } sprite)
        {
            sprites.Add(sprite);
        }

        return [.. sprites];
    }
}
