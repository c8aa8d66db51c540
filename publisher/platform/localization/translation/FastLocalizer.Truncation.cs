using System.Globalization;

namespace Quenza.Content.QLocalization;

public partial class FastLocalizer
{
    private const char ZeroWidthSpace = '\u200B';

    private static readonly HashSet<string> WhitespaceTruncateLocales = ["th_TH", "th", "ar_EG", "ar"];
    private static readonly Dictionary<string, char> WordBreakCharMap = new()
    {
        ["th"] = ZeroWidthSpace, ["zh"] = ZeroWidthSpace, ["th_TH"] = ZeroWidthSpace, ["zh_TW"] = ZeroWidthSpace, ["zh_CN"] = ZeroWidthSpace,
    };

    public virtual string Truncate(string str, int limit, int modRange)
    {
        modRange = Math.Max(0, modRange);
        limit = Math.Max(0, limit);
        if (str.Length <= (long)limit + modRange)
        {
            return str;
        }

        var cut = StartOfCharacter(str, FindCut(str, limit, modRange));
        return str[..cut] + (str[cut] == ' ' ? " ..." : "...");
    }

    /// <summary>The end of a word in the window around the limit, else the limit.</summary>
    private int FindCut(string str, int limit, int modRange)
    {
        var start = Math.Max(0, limit - modRange);
        var window = str.AsSpan(start, limit + modRange - start);
        if (WhitespaceTruncateLocales.Contains(locale.Code))
        {
            return start + Math.Max(0, window.IndexOf(' '));
        }

        var end = window.IndexOf(WordBreakCharMap.GetValueOrDefault(locale.Code, ' '));
        return end < 0 ? limit : start + end;
    }

    /// <summary>Moves back out of the middle of a character, which may be several signs joined into one.</summary>
    private static int StartOfCharacter(string str, int position)
    {
        var start = 0;
        while (StringInfo.GetNextTextElementLength(str, start) is var length && start + length <= position)
        {
            start += length;
        }

        return start;
    }
}
