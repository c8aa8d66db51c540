namespace Quenza.Content.QLocalization;

/// <summary>Converts word forms to and from their names in texts.</summary>
public static class LocaleEnums
{
    private static readonly string[] Genders = ["common", "fem", "masc", "neuter"];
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

    private static int? ParseName(string[] words, string? text) => Array.IndexOf(words, text) is >= 0 and var index ? index + 1 : null;

    private static string GetName(string[] words, int value) => value >= 1 && value <= words.Length ? words[value - 1] : "";
}
