using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Looks at each request for a text before it is answered, and may change it.</summary>
public delegate void LookupStringInterceptor(ref Locale locale, ref string bundleName, ref string key, ref object?[]? replacements);

/// <summary>Gives finished texts by bundle and key. Without a locale, the current one counts.</summary>
public interface ITranslator
{
    LookupStringInterceptor? LookupStringInterceptor { get; set; }

    /// <summary>A text with its placeholders filled: texts, numbers, or tokens that take the form they need.</summary>
    string? T(string bundleName, string key, params object?[]? replacements);

    /// <summary>A text whose placeholders are filled by their names.</summary>
    string? TNamed(string bundleName, string key, IReadOnlyDictionary<string, object?>? namedReplacements);

    /// <summary>A text whose placeholders are filled by their names; names and values are given in turn.</summary>
    string? TNamed2(string bundleName, string key, params object?[]? namedReplacements);

    /// <summary>A text to put into another one, in the form for a count.</summary>
    LocalizerToken? TK(string bundleName, string key, decimal? count);

    LocalizerToken? TK(string bundleName, string key);

    /// <summary>A name to put into a text.</summary>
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

    /// <summary>Loads the texts of a locale, or one bundle of them. Nothing is loaded before the first call.</summary>
    Result<LoadError> ReloadStrings(Locale? locale = null, string? bundleName = null);

    void UnloadStrings(Locale? locale = null, string? bundleName = null);
}
