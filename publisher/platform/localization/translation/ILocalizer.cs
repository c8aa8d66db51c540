using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Translates keys into the strings of one language.</summary>
public interface ILocalizer
{
    Locale Locale { get; }

    /// <summary>Returns a localized string with its placeholders replaced.</summary>
    /// <param name="replacements">
    /// Elements that only determine the form of the surrounding text are not displayed, and are set to null.
    /// </param>
    string? Translate(string bundleName, string key, object?[]? replacements);

    /// <summary>Returns the index of each named placeholder in a localized string.</summary>
    IReadOnlyDictionary<string, int>? GetNamedReplacements(string bundleName, string key);

    /// <summary>Creates a token for inserting one localized string into another, in the plural form for a count.</summary>
    LocalizerToken CreateTokenDecimal(string bundleName, string key, decimal? count);

    LocalizerToken CreateToken(string bundleName, string key, double? count);

    bool Exists(string bundleName, string key);

    /// <summary>Returns a localized string in which the placeholders appear by name, such as "{count}".</summary>
    string? GetOriginalString(string bundleName, string lookupKey);

    /// <summary>
    /// Shortens a string to about <paramref name="limit"/> characters and adds "...". Cuts the string between two words if possible.
    /// </summary>
    /// <param name="modRange">
    /// The maximum distance between the end of the shortened string and <paramref name="limit"/>, in characters.
    /// </param>
    string Truncate(string str, int limit, int modRange);

    Result<LoadError> LoadStringData(Stream stream);

    IReadOnlyList<string> GetBundles();
}
