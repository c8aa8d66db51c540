using System.Globalization;
using System.Text.RegularExpressions;

namespace Quenza.Content.QLocalization;

/// <summary>
/// Contracts a preposition with the article that follows it, such as "de" and "le" to "du". Each implementation supports one language.
/// </summary>
public interface IConjugatorPlugin
{
    /// <summary>
    /// Returns the grammatical article ("conjunction") at the start of a string, including the space after it, such as "le ". Returns null
    /// if there is none.
    /// </summary>
    string? GetConjunction(string replacement);

    /// <summary>Returns the contraction of a preposition and an article, such as "du" for "de" and "le". Null if there is none.</summary>
    /// <param name="conjunction">The article.</param>
    /// <param name="antecedent">The preposition.</param>
    /// <param name="phrase">The text after the article.</param>
    string? Conjugate(string conjunction, string antecedent, string phrase);
}

/// <summary>
/// Base class of conjugators, which contract prepositions with articles. Recognises the given articles ("conjunctions") in upper or lower
/// case.
/// </summary>
public abstract class ConjugatorPluginBase(IEnumerable<string> conjunctions) : IConjugatorPlugin
{
    private readonly Regex _conjugationRegex = new(
        $"^({string.Join('|', conjunctions.Select(static article => article.EndsWith('\'') ? article : article + " "))})",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);

    public string? GetConjunction(string replacement)
    {
        var match = _conjugationRegex.Match(replacement);
        return match.Success ? match.Value : null;
    }

    public abstract string? Conjugate(string conjunction, string antecedent, string phrase);
}

/// <summary>Looks up contractions of prepositions and articles in a table, such as Spanish "del" for "de" and "el".</summary>
/// <param name="prepositions">The prepositions that can be contracted.</param>
/// <param name="conjugations">
/// Each article with one contraction for each preposition, in the same order. An empty string means that there is no contraction.
/// </param>
public class SimpleConjugatorPlugin(string[] prepositions, params (string Article, string[] Forms)[] conjugations)
    : ConjugatorPluginBase(conjugations.Select(static entry => entry.Article))
{
    private readonly Dictionary<(string Article, string Preposition), string> _conjugations = conjugations
        .SelectMany(entry => entry.Forms.Select((form, i) => (Key: (entry.Article, prepositions[i]), Form: form)))
        .Where(static entry => entry.Form.Length > 0)
        .ToDictionary(static entry => entry.Key, static entry => entry.Form);

    public override string? Conjugate(string conjunction, string antecedent, string phrase) =>
        _conjugations.GetValueOrDefault((conjunction, antecedent));
}

/// <summary>Contracts French prepositions and articles. Some contractions depend on whether a vowel follows.</summary>
public class FrenchConjugatorPlugin() : ConjugatorPluginBase(["le", "les", "un", "une", "des"])
{
    private const string FrenchVowels = "aàáâäeèéêëiìíîïoòóôöuùúûü";

    private static readonly CultureInfo French = CultureInfo.GetCultureInfo("fr-FR");

    private static readonly Dictionary<(string Article, string Preposition), ConjugatedForms> Conjugations = new()
    {
        [("le", "de")] = new("du", "du"),
        [("le", "à")] = new("au", "au"),
        [("les", "de")] = new("des", "des"),
        [("les", "à")] = new("aux", "aux"),
        [("un", "de")] = new("d'un", "d'un"),
        [("une", "de")] = new("d'une", "d'une"),
        [("des", "de")] = new("d'", "de"),
    };

    public override string? Conjugate(string conjunction, string antecedent, string phrase)
    {
        if (!Conjugations.TryGetValue((conjunction, antecedent), out var forms))
        {
            return null;
        }

        var phraseWithoutSpaces = phrase.AsSpan().TrimStart();
        var startsWithVowel = phraseWithoutSpaces.Length > 0 && IsVowel(phraseWithoutSpaces[0]);
        return startsWithVowel ? forms.VowelForm : forms.ConsonantForm;
    }

    internal static bool IsVowel(char letter) => FrenchVowels.Contains(char.ToLower(letter, French));

    private sealed record ConjugatedForms(string VowelForm, string ConsonantForm);
}
