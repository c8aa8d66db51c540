using System.Globalization;
using Quenza.Core.QLogger;

namespace Quenza.Content.QLocalization;

/// <summary>
/// Joins the word before a placeholder with the inserted text, and contracts them if possible: "zu" and "der Bauernhof" become "zum
/// Bauernhof".
/// </summary>
/// <param name="useSpace">Whether there is a space between the word and the placeholder.</param>
public delegate string Conjugator(string antecedent, string? replacement, bool useSpace);

/// <summary>The rules for contracting prepositions with articles in each language.</summary>
public static class Conjugators
{
    private static readonly Lazy<IConjugatorPlugin> German = new(static () => new SimpleConjugatorPlugin(
        ["an", "bei", "in", "von", "zu"],
        ("der", ["am", "beim", "im", "vom", "zum"]),
        ("die", ["", "", "", "", "zur"]),
        ("das", ["ans", "beim", "ins", "vom", "zum"]),
        ("den", ["am", "beim", "im", "vom", "zum"])));

    private static readonly Lazy<IConjugatorPlugin> Spanish = new(static () =>
        new SimpleConjugatorPlugin(["de", "a"], ("el", ["del", "al"])));

    private static readonly Lazy<IConjugatorPlugin> French = new(static () => new FrenchConjugatorPlugin());

    private static readonly Lazy<IConjugatorPlugin> Italian = new(static () => new SimpleConjugatorPlugin(
        ["a", "su", "con", "in", "di", "da"],
        ("le", ["alle", "sulle", "colle", "nelle", "delle", "dalle"]),
        ("lo", ["allo", "sullo", "collo", "nello", "dello", "dallo"]),
        ("il", ["al", "sul", "col", "nel", "del", "dal"]),
        ("gli", ["agli", "sugli", "cogli", "negli", "degli", "dagli"]),
        ("l'", ["all'", "sull'", "coll'", "nell'", "dell'", "dall'"]),
        ("i", ["ai", "sui", "coi", "nei", "dei", "dai"]),
        ("la", ["alla", "sulla", "colla", "nella", "della", "dalla"])));

    private static readonly Lazy<IConjugatorPlugin> Portuguese = new(static () => new SimpleConjugatorPlugin(
        ["de", "em", "por", "a"],
        ("o", ["do", "no", "pelo", "ao"]),
        ("a", ["da", "na", "pela", "à"]),
        ("os", ["dos", "nos", "pelos", "aos"]),
        ("as", ["das", "nas", "pelas", "às"])));

    public static string De(string antecedent, string? replacement, bool useSpace) =>
        Conjugate(antecedent, replacement, useSpace, "de-DE", German.Value);

    public static string Es(string antecedent, string? replacement, bool useSpace) =>
        Conjugate(antecedent, replacement, useSpace, "es-ES", Spanish.Value);

    public static string Fr(string antecedent, string? replacement, bool useSpace) =>
        Conjugate(antecedent, replacement, useSpace, "fr-FR", French.Value);

    public static string It(string antecedent, string? replacement, bool useSpace) =>
        Conjugate(antecedent, replacement, useSpace, "it-IT", Italian.Value);

    public static string Pt(string antecedent, string? replacement, bool useSpace) =>
        Conjugate(antecedent, replacement, useSpace, "pt-BR", Portuguese.Value);

    /// <summary>
    /// Joins the word before a placeholder with the inserted text. If possible, contracts the word with the article at the start of the
    /// text: "de" and "le chat" become "du chat".
    /// </summary>
    private static string Conjugate(string antecedent, string? replacement, bool useSpace, string cultureName, IConjugatorPlugin plugin)
    {
        var fallback = useSpace ? $"{antecedent} {replacement}" : antecedent + replacement;
        if (replacement == null)
        {
            Log<ConjugatorsLog>.Warn($"Replacement is null. antecedent: {antecedent}; culture: {cultureName}");
            return fallback;
        }

        // The article includes the space after it.
        var article = plugin.GetConjunction(replacement);
        if (article == null)
        {
            return fallback;
        }

        var culture = CultureInfo.GetCultureInfo(cultureName);
        var phrase = replacement[article.Length..];
        var contraction = plugin.Conjugate(article.ToLower(culture).TrimEnd(), antecedent.ToLower(culture), phrase);
        if (contraction == null)
        {
            return fallback;
        }

        return contraction.EndsWith('\'') ? contraction + phrase : $"{contraction} {phrase}";
    }
}

/// <summary>The log category of <see cref="Conjugators"/>.</summary>
public class ConjugatorsLog;
