using System.Globalization;
using System.Text.RegularExpressions;

namespace Quenza.Content.QLocalization;

/// <summary>A language's way to contract a preposition with the article after it.</summary>
public interface IConjugatorPlugin
{
    /// <summary>The article at the start of a text, as it stands there with its space, or none.</summary>
    string? GetConjunction(string replacement);

    /// <summary>The contracted form, or none.</summary>
    /// <param name="phrase">What follows the article.</param>
    string? Conjugate(string conjunction, string antecedent, string phrase);
}

/// <summary>Finds articles, in any letter case.</summary>
public abstract class ConjugatorPluginBase(IEnumerable<string> conjunctions) : IConjugatorPlugin
{
    private readonly Regex _conjugationRegex = new(
        $"^({string.Join('|', conjunctions.Select(static article => article.EndsWith('\'') ? article : article + " "))})",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);

    public string? GetConjunction(string replacement) =>
        _conjugationRegex.Match(replacement) is { Success: true } found ? found.Value : null;

    public abstract string? Conjugate(string conjunction, string antecedent, string phrase);
}

/// <summary>One contracted form for each article and preposition.</summary>
/// <param name="prepositions">In the order of the forms.</param>
/// <param name="conjugations">Articles and their forms; an empty form is none.</param>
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

/// <summary>French forms differ before a vowel.</summary>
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

        var start = phrase.AsSpan().TrimStart();
        return start.Length > 0 && IsVowel(start[0]) ? forms.VowelForm : forms.ConsonantForm;
    }

    internal static bool IsVowel(char letter) => FrenchVowels.Contains(char.ToLower(letter, French));

    private sealed record ConjugatedForms(string VowelForm, string ConsonantForm);
}
