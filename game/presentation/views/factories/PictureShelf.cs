using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Finds the pictures of things by the rule by which they are named: folder, id, level, part.</summary>
internal static class PictureShelf
{
    /// <summary>The ids that a folder has pictures for, that is, whose first picture ends so.</summary>
    /// <param name="first">The id that stands in for unknown ones.</param>
    public static IEnumerable<string> Ids(string folder, string ending, string first) => Resources.SpriteNames
        .Where(name => name.StartsWith(folder, StringComparison.Ordinal) && name.EndsWith(ending, StringComparison.Ordinal))
        .Select(name => name[folder.Length..^ending.Length])
        .Where(static id => !id.Contains('-', StringComparison.Ordinal))
        .OrderBy(id => id != first)
        .ThenBy(static id => id, StringComparer.Ordinal);

    /// <summary>One picture for each level, as long as there are any.</summary>
    public static Sprite[] Levels(string path, string ending = "")
    {
        var pictures = new List<Sprite>();
        while (Resources.FindSprite($"{path}-{pictures.Count + 1}{ending}") is { } picture)
        {
            pictures.Add(picture);
        }

        return [.. pictures];
    }
}
