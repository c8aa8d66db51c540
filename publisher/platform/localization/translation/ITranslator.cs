using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Called before a localized string is looked up. Can change all arguments of the lookup.</summary>
public delegate void LookupStringInterceptor(ref Locale locale, ref string bundleName, ref string key, ref object?[]? replacements);

/// <summary>Provides translated strings by bundle and key. Methods without a locale parameter use the current locale.</summary>
public interface ITranslator
{
    LookupStringInterceptor? LookupStringInterceptor { get; set; }

    /// <summary>Returns a translated string with its placeholders replaced by strings, numbers or tokens.</summary>
    /// <remarks>Tokens adapt their grammatical form to the translated string.</remarks>
    string? T(string bundleName, string key, params object?[]? replacements);

    /// <summary>Returns a localized string with its named placeholders replaced.</summary>
    string? TNamed(string bundleName, string key, IReadOnlyDictionary<string, object?>? namedReplacements);

    /// <summary>Returns a localized string with its named placeholders replaced.</summary>
    /// <param name="namedReplacements">Alternating names and values.</param>
    string? TNamed2(string bundleName, string key, params object?[]? namedReplacements);

    /// <summary>Creates a token for inserting one localized string into another, in the plural form for a count.</summary>
    LocalizerToken? TK(string bundleName, string key, decimal? count);

    LocalizerToken? TK(string bundleName, string key);

    /// <summary>Creates a token for inserting a name into a localized string.</summary>
    LocalizerToken? TN(string name, Gender? gender);

    bool Exists(string bundleName, string key);

    bool Exists(string bundleName);

    string? T(Locale locale, string bundleName, string key, params object?[]? replacements);

    string? TNamed(Locale locale, string bundleName, string key, IReadOnlyDictionary<string, object?>? namedReplacements);

    string? TNamed2(Locale locale, string bundleName, string key, params object?[]? namedReplacements);

    LocalizerToken? TK(Locale locale, string bundleName, string key, decimal? count);

    LocalizerToken? TK(Locale locale, string bundleName, string key);

    LocalizerToken? TN(Locale locale, string name, Gender? gender);

    bool Exists(Locale locale, string bundleName, string key);

    /// <summary>Loads the strings of a locale, or just one of its bundles. Must be called before strings can be translated.</summary>
    Result<LoadError> ReloadStrings(Locale? locale = null, string? bundleName = null);

    void UnloadStrings(Locale? locale = null, string? bundleName = null);
}
