using System.Globalization;
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>A language of a region, with its names and formats and the rules by which words are put into texts.</summary>
public class Locale : IEquatable<Locale>
{
    private static readonly Dictionary<string, Pluralizer> PluralRules = new()
    {
        ["ar"] = Pluralizers.Ar,
        ["fr"] = Pluralizers.Fr,
        ["pl"] = Pluralizers.Pl,
        ["ru"] = Pluralizers.Ru,
    };

    private static readonly Dictionary<string, Conjugator> ArticleRules = new()
    {
        ["de"] = Conjugators.De,
        ["es"] = Conjugators.Es,
        ["fr"] = Conjugators.Fr,
        ["it"] = Conjugators.It,
        ["pt"] = Conjugators.Pt,
    };

    private static readonly Dictionary<string, Substituter> PossessiveRules = new()
    {
        ["da"] = Substituters.Da,
        ["de"] = Substituters.De,
        ["en"] = Substituters.En,
        ["fr"] = Substituters.Fr,
        ["nl"] = Substituters.Nl,
        ["no"] = Substituters.No,
        ["nb"] = Substituters.No,
        ["sv"] = Substituters.Sv,
    };

    /// <param name="localeCode">Such as "en_US"; one whose culture is unknown throws.</param>
    /// <param name="pluralizer">This rule and the others come from the language unless they are given.</param>
    public Locale(string localeCode, Pluralizer? pluralizer = null, Conjugator? conjugator = null, Substituter? substituter = null)
    {
        var language = localeCode[..2].ToLowerInvariant();
        Code = localeCode;
        Culture = ThaiNames.Apply(CultureUtil.GetCultureInfo(localeCode.Replace('_', '-')));
        Pluralizer = pluralizer ?? PluralRules.GetValueOrDefault(language, Pluralizers.En);
        Conjugator = conjugator ?? ArticleRules.GetValueOrDefault(language);
        Substituter = substituter ?? PossessiveRules.GetValueOrDefault(language);
    }

    public CultureInfo Culture { get; }

    public string Code { get; }

    public Pluralizer Pluralizer { get; }

    /// <summary>Contracts prepositions with articles; none where the language has no such forms.</summary>
    public Conjugator? Conjugator { get; }

    /// <summary>Forms possessives; none where the language has no such form.</summary>
    public Substituter? Substituter { get; }

    /// <summary>As its speakers call it.</summary>
    public string Name => Culture.NativeName;

    /// <summary>Whether it is written from right to left.</summary>
    public bool IsRtl =>
        Code.StartsWith("ar", StringComparison.OrdinalIgnoreCase) || Code.StartsWith("he", StringComparison.OrdinalIgnoreCase);

    /// <summary>Equal when the cultures are, however the codes are written.</summary>
    public bool Equals(Locale? other) => other != null && Culture.Equals(other.Culture);

    public override bool Equals(object? obj) => Equals(obj as Locale);

    public override int GetHashCode() => Culture.GetHashCode();

    public override string ToString() => Code;
}
