/*
 * Maps names to enum values and back by position: the name at index i belongs to the numeric value
 * i + 1. ParseName and GetName do this for all four enums, so the order of each array must match
 * the numeric values of its enum. Zero has no name, because LocStringAttributes reads zero bits as
 * a form that is not set.
 */
namespace Quenza.Content.QLocalization;

/// <summary>Converts grammatical forms to and from their names in strings.</summary>
public static class LocaleEnums
{
    private static readonly string[] Genders = ["common", "fem", "masc", "neuter"];
    /// <summary>
    /// Three names use up the two bits of ArticleMask. A fourth would have the value 4, and 4
    /// &lt;&lt; 3 sets the lowest case bit.
    /// </summary>
    private static readonly string[] Articles = ["definite", "indefinite", "construct"];
    private static readonly string[] Cases =
        ["accusative", "nominative", "genitive", "dative", "instrumental", "vocative", "locative", "prepositional"];

    private static readonly string[] Plurals = ["singular", "two", "few", "plural"];

    public static Gender? GenderFromString(string? text) => (Gender?)ParseName(Genders, text);

    public static Article? ArticleFromString(string? text) => (Article?)ParseName(Articles, text);

    public static Case? CaseFromString(string? text) => (Case?)ParseName(Cases, text);

    public static Plural? PluralFromString(string? text) => (Plural?)ParseName(Plurals, text);

    public static string StringValue(Gender gender) => GetName(Genders, (int)gender);

    public static string StringValue(Article article) => GetName(Articles, (int)article);

    public static string StringValue(Case @case) => GetName(Cases, (int)@case);

    public static string StringValue(Plural plural) => GetName(Plurals, (int)plural);

    /// <summary>Returns the one-based position of a name in an array, or null if the array does not contain the name.</summary>
    private static int? ParseName(string[] names, string? text)
    {
        // Only an exact match counts: "fem" at index 1 gives 2, while "Fem" or null gives null.
        var index = Array.IndexOf(names, text);
        return index < 0 ? null : index + 1;
    }

    private static string GetName(string[] names, int value) => value >= 1 && value <= names.Length ? names[value - 1] : "";
}
