namespace Quenza.Content.QLocalization;

public partial struct LocStringAttributes
{
    /// <summary>
    /// What each tolerated difference costs, so that fewer differences always win; the flags order those with equally many.
    /// </summary>
    private const int Cost = 32;
    private const int ArticleFlag = 1;
    private const int CaseFlag = 2;
    private const int PluralFlag = 4;
    private const int GenderFlag = 8;
    private const int IndexFlag = 16;

    /// <summary>Whether a variation with the other's forms can stand where these are wanted.</summary>
    /// <param name="distance">Grows with each difference that is tolerated.</param>
    public readonly bool Matches(LocStringAttributes other, bool ignoreCase, ref int distance) =>
        Matches(other, ArticleMask, ArticleFlag, ref distance)
        && (ignoreCase || MatchesCase(other, ref distance))
        && MatchesPlural(other, ref distance)
        && Matches(other, GenderMask, GenderFlag, ref distance)
        && Matches(other, IndexMask, IndexFlag, ref distance);

    /// <summary>The general rule: the forms are equal, or the candidate leaves its form open.</summary>
    public readonly bool Matches(LocStringAttributes other, int mask, int flag, ref int distance)
    {
        var candidate = other._attributes & mask;
        return candidate == (_attributes & mask) || (candidate == 0 && Tolerate(flag, ref distance));
    }

    private static bool Tolerate(int flag, ref int distance)
    {
        distance = (distance + Cost) | flag;
        return true;
    }

    /// <summary>A nominative also serves where no case is asked for.</summary>
    private readonly bool MatchesCase(LocStringAttributes other, ref int distance) =>
        Matches(other, CaseMask, CaseFlag, ref distance)
        || (Case == null && other.Case == QLocalization.Case.Nominative && Tolerate(CaseFlag, ref distance));

    /// <summary>A language that knows one plural uses it for few and for two as well.</summary>
    private readonly bool MatchesPlural(LocStringAttributes other, ref int distance) =>
        Matches(other, PluralMask, PluralFlag, ref distance)
        || (Plural is QLocalization.Plural.Few or QLocalization.Plural.Two
            && other.Plural == QLocalization.Plural.Plural
            && Tolerate(PluralFlag, ref distance));
}
