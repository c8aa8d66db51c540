namespace Quenza.Content.QLocalization;

/// <summary>Returns the possessive form of a name or noun.</summary>
public delegate string Substituter(string input);

/// <summary>The rules for possessive forms in each language.</summary>
public static class Substituters
{
    /// <summary>The rule for German. German and Dutch use the same rule as Danish.</summary>
    public static readonly Substituter De = Da;
    public static readonly Substituter Nl = Da;

    public static string Da(string input) => input + (input.EndsWith('s') ? "'" : "s");

    public static string En(string input) => input + (input.EndsWith('s') ? "'" : "'s");

    public static string Fr(string input) => (input.Length > 0 && FrenchConjugatorPlugin.IsVowel(input[0]) ? "d'" : "de ") + input;

    public static string No(string input) => input.Length == 0 ? input : input + (input[^1] is 's' or 'x' or 'z' ? "'" : "s");

    public static string Sv(string input) => input.EndsWith('s') ? input : input + "s";
}
