namespace Nexo;

/// <summary>Determines where a line of text can be wrapped.</summary>
internal static class LineBreaking
{
    private const char ZeroWidthSpace = '\u200b';
    private const char NoBreakSpace = '\u00a0';
    private const string ForbiddenAtStart = "、。，．・：；？！ー”’）〕］｝〉》」』】〙〗ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ々…‥,.:;?!)]}%";
    private const string ForbiddenAtEnd = "（〔［｛〈《「『【〘〖“‘([{$€£¥";

    /// <summary>Returns whether a new line can start between two characters. Spaces always belong to the previous line.</summary>
    public static bool CanBreakBetween(int before, int after)
    {
        if (before is ' ' or '\t' or ZeroWidthSpace)
        {
            return after != ' ';
        }

        if (before is '-' or '–' or '—')
        {
            return after != ' ' && !IsDigit(after);
        }

        var hasSpace = before == NoBreakSpace || after is ' ' or NoBreakSpace;
        var isEastAsian = IsEastAsian(before) || IsEastAsian(after);
        return isEastAsian && !hasSpace && !ContainsCharacter(ForbiddenAtStart, after) && !ContainsCharacter(ForbiddenAtEnd, before);
    }

    private static bool ContainsCharacter(string set, int character) => character <= char.MaxValue && set.Contains((char)character);

    private static bool IsDigit(int character) => character is >= '0' and <= '9';

    /// <summary>Returns whether a character belongs to a script that is written without spaces or can be wrapped within words.</summary>
    private static bool IsEastAsian(int character) => character
        is (>= 0x2e80 and <= 0xa4cf)
        or (>= 0xac00 and <= 0xd7ff)
        or (>= 0xf900 and <= 0xfaff)
        or (>= 0xff00 and <= 0xffef)
        or (>= 0x20000 and <= 0x3ffff);
}
