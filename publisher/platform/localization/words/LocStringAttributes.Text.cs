namespace Quenza.Content.QLocalization;

public partial struct LocStringAttributes
{
    private const int EncodedArticleMask = 15;
    private const int EncodedGenderMask = 240;
    private const int EncodedGenderShift = 4;
    private const int EncodedCharOffset = '0';
    private const int EncodedLength = 4;

    /// <summary>Parses the four-character encoded form. The third character is ignored. Sets nothing if the text is too short.</summary>
    public LocStringAttributes(string? text, int start)
        : this(0)
    {
        if (text != null && text.Length >= start + EncodedLength)
        {
            var first = text[start] - EncodedCharOffset;
            _attributes = (((first & EncodedGenderMask) >> EncodedGenderShift) << GenderShift)
                | ((first & EncodedArticleMask) << ArticleShift)
                | ((text[start + 1] - EncodedCharOffset) << CaseShift)
                | ((text[start + 3] - EncodedCharOffset) << PluralShift);
        }
    }

    /// <summary>Returns three characters: one for article and gender, one for the case and one for the plural form.</summary>
    public override readonly string ToString() => string.Create(3, this, static (text, forms) =>
    {
        text[0] = (char)(EncodedCharOffset + (int)(forms.Article ?? 0) + ((int)(forms.Gender ?? 0) << EncodedGenderShift));
        text[1] = (char)(EncodedCharOffset + (int)(forms.Case ?? 0));
        text[2] = (char)(EncodedCharOffset + (int)(forms.Plural ?? 0));
    });

    /// <summary>Returns the names of the word forms that are set, each followed by a space.</summary>
    public readonly string ToStringVerbose() =>
        string.Concat(new object?[] { Article, Case, Plural, Gender }.OfType<Enum>().Select(static form => $"{form} "));
}
