using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

public abstract class TranslatorBase : ITranslator
{
    public abstract LookupStringInterceptor? LookupStringInterceptor { get; set; }

    public abstract string? T(string bundleName, string key, params object?[]? replacements);

    public abstract string? TNamed(string bundleName, string key, IReadOnlyDictionary<string, object?>? namedReplacements);

    public abstract string? TNamed2(string bundleName, string key, params object?[]? namedReplacements);

    /// <param name="attribute">Comma-separated names of grammatical forms and flags, such as "fem,object".</param>
    public abstract LocalizerToken? TK(string bundleName, string key, string? attribute, decimal? count);

    public abstract LocalizerToken? TK(string bundleName, string key, decimal? count);

    public virtual LocalizerToken? TK(string bundleName, string key) => TK(bundleName, key, (decimal?)null);

    public abstract LocalizerToken? TN(string name, Gender? gender);

    /// <summary>Creates a token without text. It only determines the gender used in another string.</summary>
    public abstract LocalizerToken? TS(Gender? gender);

    /// <summary>
    /// Shortens a string to about <paramref name="limit"/> characters and adds "...". Cuts the string between two words if possible.
    /// </summary>
    /// <param name="modRange">
    /// The maximum distance between the end of the shortened string and <paramref name="limit"/>, in characters.
    /// </param>
    public abstract string Truncate(string str, int limit, int modRange);

    /// <summary>Returns a localized string in which the placeholders appear by name, such as "{count}".</summary>
    public abstract string? GetOriginalString(string bundleName, string key);

    public abstract bool Exists(string bundleName, string key);

    public abstract bool Exists(string bundleName);

    public abstract string? T(Locale locale, string bundleName, string key, params object?[]? replacements);

    public abstract string? TNamed(Locale locale, string bundleName, string key, IReadOnlyDictionary<string, object?>? namedReplacements);

    public abstract string? TNamed2(Locale locale, string bundleName, string key, params object?[]? namedReplacements);

    public abstract LocalizerToken? TK(Locale locale, string bundleName, string key, decimal? count);

    public virtual LocalizerToken? TK(Locale locale, string bundleName, string key) => TK(locale, bundleName, key, count: null);

    public abstract LocalizerToken? TN(Locale locale, string name, Gender? gender);

    public abstract bool Exists(Locale locale, string bundleName, string key);

    public abstract Result<LoadError> ReloadStrings(Locale? locale = null, string? bundleName = null);

    public abstract void UnloadStrings(Locale? locale = null, string? bundleName = null);
}
