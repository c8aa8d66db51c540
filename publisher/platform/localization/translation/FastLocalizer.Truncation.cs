using System.Globalization;

namespace Quenza.Content.QLocalization;

public partial class FastLocalizer
{
    private const char ZeroWidthSpace = '\u200B';

    private static readonly HashSet<string> WhitespaceTruncateLocales = ["th_TH", "th", "ar_EG", "ar"];
    private static readonly Dictionary<string, char> WordBreakCharMap = new()
    {
        ["th"] = ZeroWidthSpace,
        ["zh"] = ZeroWidthSpace,
        ["th_TH"] = ZeroWidthSpace,
        ["zh_TW"] = ZeroWidthSpace,
        ["zh_CN"] = ZeroWidthSpace,
    };

    /// <summary>
    /// Shortens a string to about <paramref name="limit"/> characters and adds "...". Cuts the string between two words if possible.
    /// </summary>
    /// <param name="modRange">The maximum distance between the end of the shortened string and the limit, in characters.</param>
    public virtual string Truncate(string str, int limit, int modRange)
    {
        var targetLength = Math.Max(0, limit);
        var tolerance = Math.Max(0, modRange);
        if (str.Length <= (long)targetLength + tolerance)
        {
            return str;
        }

        var truncationPoint = GetCharacterStart(str, FindTruncationPoint(str, targetLength, tolerance));
        var ellipsis = str[truncationPoint] == ' ' ? " ..." : "...";
        return str[..truncationPoint] + ellipsis;
    }

    /// <summary>Returns the position of the first space or word break within <paramref name="modRange"/> characters of the limit.</summary>
    /// <remarks>If there is none, returns the limit or, for some languages, the earliest allowed position.</remarks>
    private int FindTruncationPoint(string str, int limit, int modRange)
    {
        var windowStart = Math.Max(0, limit - modRange);
        var window = str.AsSpan(windowStart, limit + modRange - windowStart);
        if (WhitespaceTruncateLocales.Contains(locale.Code))
        {
            return windowStart + Math.Max(0, window.IndexOf(' '));
        }

        var wordBreakIndex = window.IndexOf(WordBreakCharMap.GetValueOrDefault(locale.Code, ' '));
        return wordBreakIndex < 0 ? limit : windowStart + wordBreakIndex;
    }

    /// <summary>Returns where the character at a position starts. A character can consist of several <see cref="char"/> values.</summary>
    private static int GetCharacterStart(string str, int position)
    {
        var characterStart = 0;
        while (true)
        {
            var nextCharacterStart = characterStart + StringInfo.GetNextTextElementLength(str, characterStart);
            if (nextCharacterStart > position)
            {
                return characterStart;
            }

            characterStart = nextCharacterStart;
        }
    }
}
