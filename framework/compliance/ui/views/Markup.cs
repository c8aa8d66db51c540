using System.Text.RegularExpressions;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Adapts the markup of the compliance texts to the background of the game's dialogs.</summary>
internal static partial class Markup
{
    /// <summary>
    /// Removes the colours from the text, because they were chosen for a white background and are hard to read in the game's dialogs.
    /// </summary>
    public static string RemoveColors(string text) => ColorTag().Replace(text, "");

    [GeneratedRegex("</?color[^>]*>")]
    private static partial Regex ColorTag();
}
