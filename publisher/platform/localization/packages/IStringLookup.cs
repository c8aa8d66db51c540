using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Provides the strings of one language, with their grammatical forms.</summary>
/// <remarks>For a missing string, the methods return null, false or attributes that are not set.</remarks>
public interface IStringLookup
{
    LocStringAttributes GetStringAttributes(string bundleName, string key);

    /// <summary>Returns the grammatical forms that a placeholder requires, or null if it requires none.</summary>
    LocStringAttributes? GetReplacementAttributes(string bundleName, string key, int replacementIndex);

    bool Exists(string bundleName, string key);

    string? GetString(string bundleName, string key);

    IReadOnlyDictionary<string, int>? GetNamedReplacements(string bundleName, string key);

    /// <summary>Returns the variation of a string that best matches the grammatical forms of the inserted words.</summary>
    /// <param name="ignoreCase">
    /// Whether to ignore the grammatical cases in <paramref name="attributes"/> when choosing the variation. The cases that the chosen
    /// variation requires are then written to <paramref name="attributes"/>.
    /// </param>
    string? GetBestVariation(string bundleName, string key, bool ignoreCase, LocStringAttributes[]? attributes);

    /// <summary>Adds the strings from a package file.</summary>
    Result<DeserializationError> Merge(Stream stream);

    IReadOnlyList<string> GetBundles();
}
