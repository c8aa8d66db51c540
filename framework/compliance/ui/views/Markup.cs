using System.Text.RegularExpressions;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The texts are written for a white page; on our paper their grey and blue would hardly be seen.</summary>
internal static partial class Markup
{
    /// <summary>Leaves the colours to the look of the text.</summary>
    public static string ForPaper(string text) => ColorTag().Replace(text, "");

    [GeneratedRegex("</?color[^>]*>")]
    private static partial Regex ColorTag();
}
