namespace Quenza.Content.QLocalization;

/// <summary>The grammatical forms of a string, a variation or a placeholder, packed into one integer.</summary>
public partial struct LocStringAttributes(int attributes) : IEquatable<LocStringAttributes>
{
    private const int GenderShift = 0;
    private const int GenderMask = 7;
    private const int ArticleShift = 3;
    private const int ArticleMask = 0x18;
    private const int CaseShift = 5;
    private const int CaseMask = 0x1E0;
    private const int PluralShift = 9;
    private const int PluralMask = 0xE00;
    private const int NameMask = 0x1000;
    private const int PossessiveMask = 0x2000;
    private const int IndexMask = 0x3FC000;
    private const int ObjectMask = 0x400000;
    private const int SilentMask = 0x800000;

    private int _attributes = attributes;

    public readonly int Value => _attributes;

    public Gender? Gender
    {
        readonly get => (Gender?)GetForm(GenderMask, GenderShift);
        set => SetForm(GenderMask, GenderShift, (int?)value);
    }

    public Article? Article
    {
        readonly get => (Article?)GetForm(ArticleMask, ArticleShift);
        set => SetForm(ArticleMask, ArticleShift, (int?)value);
    }

    public Case? Case
    {
        readonly get => (Case?)GetForm(CaseMask, CaseShift);
        set => SetForm(CaseMask, CaseShift, (int?)value);
    }

    public Plural? Plural
    {
        readonly get => (Plural?)GetForm(PluralMask, PluralShift);
        set => SetForm(PluralMask, PluralShift, (int?)value);
    }

    /// <summary>Whether the text is a proper name.</summary>
    public bool IsName
    {
        readonly get => (_attributes & NameMask) != 0;
        set => SetFlag(NameMask, value);
    }

    /// <summary>Whether the placeholder requires the possessive form of the inserted word.</summary>
    public bool IsPossessive
    {
        readonly get => (_attributes & PossessiveMask) != 0;
        set => SetFlag(PossessiveMask, value);
    }

    /// <summary>Whether the string is a noun. The stored text of a noun is its indefinite singular form.</summary>
    public bool IsObject
    {
        readonly get => (_attributes & ObjectMask) != 0;
        set => SetFlag(ObjectMask, value);
    }

    /// <summary>Whether the inserted word is omitted and only determines the form of the surrounding text.</summary>
    public bool IsSilent
    {
        readonly get => (_attributes & SilentMask) != 0;
        set => SetFlag(SilentMask, value);
    }

    public static bool operator ==(LocStringAttributes left, LocStringAttributes right) => left._attributes == right._attributes;

    public static bool operator !=(LocStringAttributes left, LocStringAttributes right) => left._attributes != right._attributes;

    /// <summary>Copies all grammatical forms that are set in <paramref name="other"/>, and adds its flags.</summary>
    public void Merge(LocStringAttributes? other)
    {
        if (other is { } otherForms)
        {
            Gender = otherForms.Gender ?? Gender;
            Article = otherForms.Article ?? Article;
            Case = otherForms.Case ?? Case;
            Plural = otherForms.Plural ?? Plural;
            _attributes |= otherForms._attributes & (PossessiveMask | NameMask | ObjectMask | SilentMask);
        }
    }

    public readonly bool Equals(LocStringAttributes other) => this == other;

    public override readonly bool Equals(object? obj) => obj is LocStringAttributes other && this == other;

    public override readonly int GetHashCode() => _attributes.GetHashCode();

    private readonly int? GetForm(int mask, int shift)
    {
        var bits = _attributes & mask;
        return bits == 0 ? null : bits >> shift;
    }

    private void SetForm(int mask, int shift, int? value) => _attributes = (_attributes & ~mask) | ((value << shift) ?? 0);

    private void SetFlag(int mask, bool isSet) => _attributes = isSet ? _attributes | mask : _attributes & ~mask;
}
