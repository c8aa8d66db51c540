namespace Quenza.Content.QLocalization;

public partial struct LocStringAttributes
{
    /// <summary>
    /// Added to the distance between two sets of grammatical forms for each form that differs but is accepted. Larger than the sum of all
    /// flags, so that fewer differences always mean a smaller distance.
    /// </summary>
    private const int DifferenceCost = 32;
    private const int ArticleFlag = 1;
    private const int CaseFlag = 2;
    private const int PluralFlag = 4;
    private const int GenderFlag = 8;
    private const int IndexFlag = 16;

    /// <summary>
    /// Returns whether a variation has the grammatical forms that this value requires. Adds tolerated differences to
    /// <paramref name="distance"/>.
    /// </summary>
    /// <param name="other">The grammatical forms of the variation.</param>
    /// <param name="ignoreCase">Whether any grammatical case is accepted.</param>
    /// <param name="distance">Increases with each tolerated difference.</param>
    public readonly bool Matches(LocStringAttributes other, bool ignoreCase, ref int distance) =>
        Matches(other, ArticleMask, ArticleFlag, ref distance)
        && (ignoreCase || MatchesCase(other, ref distance))
        && MatchesPlural(other, ref distance)
        && Matches(other, GenderMask, GenderFlag, ref distance)
        && Matches(other, IndexMask, IndexFlag, ref distance);

    /// <summary>
    /// Returns whether the grammatical form selected by <paramref name="mask"/> is the same in both values. A form that is not set in
    /// <paramref name="other"/> is also accepted, but increases <paramref name="distance"/>.
    /// </summary>
    /// <param name="flag">The bit that marks this form in <paramref name="distance"/> if the values differ.</param>
    /// <param name="distance">How much the two values differ. Used to find the variation that matches best.</param>
    public readonly bool Matches(LocStringAttributes other, int mask, int flag, ref int distance)
    {
        var candidate = other._attributes & mask;
        return candidate == (_attributes & mask) || (candidate == 0 && AddDifference(flag, ref distance));
    }

    /// <summary>
    /// Increases the distance because a grammatical form differs but is accepted. Always returns true, so that the call can be used in a
    /// condition.
    /// </summary>
    /// <param name="flag">The kind of the form, such as <see cref="CaseFlag"/>.</param>
    private static bool AddDifference(int flag, ref int distance)
    {
        distance = (distance + DifferenceCost) | flag;
        return true;
    }

    /// <summary>
    /// Returns whether the grammatical cases match. If no case is required, a variation without a case matches best, and the nominative is
    /// accepted with an increased <paramref name="distance"/>.
    /// </summary>
    private readonly bool MatchesCase(LocStringAttributes other, ref int distance) =>
        Matches(other, CaseMask, CaseFlag, ref distance)
        || (Case == null && other.Case == QLocalization.Case.Nominative && AddDifference(CaseFlag, ref distance));

    /// <summary>
    /// Returns whether the plural forms match. "Plural" is also accepted for "few" and "two", because some languages have only one plural
    /// form, but this increases <paramref name="distance"/>.
    /// </summary>
    private readonly bool MatchesPlural(LocStringAttributes other, ref int distance) =>
        Matches(other, PluralMask, PluralFlag, ref distance)
        || (Plural is QLocalization.Plural.Few or QLocalization.Plural.Two
            && other.Plural == QLocalization.Plural.Plural
            && AddDifference(PluralFlag, ref distance));
}
