namespace Quenza.Content.QLocalization;

public partial struct LocStringAttributes
{
    private const int EncodedArticleMask = 15;
    private const int EncodedGenderMask = 240;
    private const int EncodedGenderShift = 4;
    private const int EncodedCharOffset = '0';
    private const int EncodedLength = 4;

    /// <summary>
    /// Parses grammatical forms from four characters, beginning at <paramref name="start"/>. If the text is too short, no form is set.
    /// </summary>
    /// <remarks>
    /// The first character contains the article and the gender, the second one the case, and the fourth one the plural form. The third one
    /// is ignored.
    /// </remarks>
    public LocStringAttributes(string? text, int start)
        : this(0)
    {
        if (text != null && text.Length >= start + EncodedLength)
        {
            var articleAndGender = text[start] - EncodedCharOffset;
            var articleCode = articleAndGender & EncodedArticleMask;
            var genderCode = (articleAndGender & EncodedGenderMask) >> EncodedGenderShift;
            var caseCode = text[start + 1] - EncodedCharOffset;
            var pluralCode = text[start + 3] - EncodedCharOffset;
            _attributes = (genderCode << GenderShift)
                | (articleCode << ArticleShift)
                | (caseCode << CaseShift)
                | (pluralCode << PluralShift);
        }
    }

    /// <summary>Returns three characters: one for article and gender, one for the case and one for the plural form.</summary>
    public override readonly string ToString() => string.Create(3, this, static (text, forms) =>
    {
        text[0] = (char)(EncodedCharOffset + (int)(forms.Article ?? 0) + ((int)(forms.Gender ?? 0) << EncodedGenderShift));
        text[1] = (char)(EncodedCharOffset + (int)(forms.Case ?? 0));
        text[2] = (char)(EncodedCharOffset + (int)(forms.Plural ?? 0));
    });

    /// <summary>Returns the names of the grammatical forms that are set, each followed by a space.</summary>
    public readonly string ToStringVerbose() =>
        string.Concat(new object?[] { Article, Case, Plural, Gender }.OfType<Enum>().Select(static form => $"{form} "));
}
