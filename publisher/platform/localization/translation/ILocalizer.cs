using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Turns keys into finished texts of one language.</summary>
public interface ILocalizer
{
    Locale Locale { get; }

    /// <summary>The text with its placeholders filled. Replacements that are not to be written are taken out of the array.</summary>
    string? Translate(string bundleName, string key, object?[]? replacements);

    /// <summary>Which numbered placeholder each name stands for.</summary>
    IReadOnlyDictionary<string, int>? GetNamedReplacements(string bundleName, string key);

    /// <summary>A text to put into another one, in the form for a count.</summary>
    LocalizerToken CreateTokenDecimal(string bundleName, string key, decimal? count);

    LocalizerToken CreateToken(string bundleName, string key, double? count);

    bool Exists(string bundleName, string key);

    /// <summary>The stored text, with the names of its placeholders.</summary>
    string? GetOriginalString(string bundleName, string lookupKey);

    /// <summary>Shortens a text at the end of a word near the limit.</summary>
    /// <param name="modRange">How many characters the end may move to either side.</param>
    string Truncate(string str, int limit, int modRange);

    Result<LoadError> LoadStringData(Stream stream);

    IReadOnlyList<string> GetBundles();
}
