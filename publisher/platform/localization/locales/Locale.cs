using System.Globalization;
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>The language of a region, with its formats and the grammar rules for inserting words into strings.</summary>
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

    /// <param name="localeCode">A code such as "en_US". The constructor throws if the culture is unknown.</param>
    /// <param name="pluralizer">The plural rule. If this or another rule is null, the language's default rule is used.</param>
    public Locale(string localeCode, Pluralizer? pluralizer = null, Conjugator? conjugator = null, Substituter? substituter = null)
    {
        var language = localeCode[..2].ToLowerInvariant();
        Code = localeCode;
        Culture = ThaiNames.ApplyTo(CultureUtil.GetCultureInfo(localeCode.Replace('_', '-')));
        Pluralizer = pluralizer ?? PluralRules.GetValueOrDefault(language, Pluralizers.En);
        Conjugator = conjugator ?? ArticleRules.GetValueOrDefault(language);
        Substituter = substituter ?? PossessiveRules.GetValueOrDefault(language);
    }

    public CultureInfo Culture { get; }

    public string Code { get; }

    public Pluralizer Pluralizer { get; }

    /// <summary>The function that contracts prepositions with articles, or null if the language has no contractions.</summary>
    public Conjugator? Conjugator { get; }

    /// <summary>The function that forms the possessive of a noun, or null if the language has no such form.</summary>
    public Substituter? Substituter { get; }

    /// <summary>The language's name for itself, such as "Deutsch (Deutschland)".</summary>
    public string Name => Culture.NativeName;

    /// <summary>Whether the language is written from right to left.</summary>
    public bool IsRtl =>
        Code.StartsWith("ar", StringComparison.OrdinalIgnoreCase) || Code.StartsWith("he", StringComparison.OrdinalIgnoreCase);

    /// <summary>Returns whether both locales have the same culture, even if their codes are written differently.</summary>
    public bool Equals(Locale? other) => other != null && Culture.Equals(other.Culture);

    public override bool Equals(object? obj) => Equals(obj as Locale);

    public override int GetHashCode() => Culture.GetHashCode();

    public override string ToString() => Code;
}
