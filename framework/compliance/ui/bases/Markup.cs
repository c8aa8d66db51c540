namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The texts are written for a white page; on our paper their grey and blue would hardly be seen.</summary>
internal static class Markup
{
    public static string ForPaper(string text) => text
        .Replace("<color=#91959D>", "<color=#6b4423>", StringComparison.OrdinalIgnoreCase)
        .Replace("<color=#1078FC>", "<color=#a63d08>", StringComparison.OrdinalIgnoreCase);
}
