namespace Nexo;

/// <summary>Knows where a line may end.</summary>
internal static class LineBreaking
{
    private const string NeverFirst = "、。，．・：；？！ー”’）〕］｝〉》」』】〙〗ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ々…‥,.:;?!)]}%";
    private const string NeverLast = "（〔［｛〈《「『【〘〖“‘([{$€£¥";

    /// <summary>Whether a new line may begin between two neighbouring characters; spaces always stay on the line before.</summary>
    public static bool IsAllowed(int before, int after)
    {
        if (before is ' ' or '\t' or '\u200b')
        {
            return after != ' ';
        }

        if (before is '-' or '–' or '—')
        {
            return after != ' ' && !IsDigit(after);
        }

        return (IsEastAsian(before) || IsEastAsian(after)) && after is not (' ' or '\u00a0') && before != '\u00a0'
            && !Has(NeverFirst, after) && !Has(NeverLast, before);
    }

    private static bool Has(string set, int character) => character <= char.MaxValue && set.Contains((char)character);

    private static bool IsDigit(int character) => character is >= '0' and <= '9';

    /// <summary>Chinese, Japanese and Korean write without spaces, or break their words anywhere.</summary>
    private static bool IsEastAsian(int character) =>
        character is (>= 0x2e80 and <= 0xa4cf) or (>= 0xac00 and <= 0xd7ff) or (>= 0xf900 and <= 0xfaff) or (>= 0xff00 and <= 0xffef) or (>= 0x20000 and <= 0x3ffff);
}
