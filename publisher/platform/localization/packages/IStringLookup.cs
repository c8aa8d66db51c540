using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>
/// Answers questions about the texts of one language. What is missing is answered with none, false or forms that are not set.
/// </summary>
public interface IStringLookup
{
    LocStringAttributes GetStringAttributes(string bundleName, string key);

    /// <summary>The forms that a text wants of what is put into its placeholder of that number.</summary>
    LocStringAttributes? GetReplacementAttributes(string bundleName, string key, int replacementIndex);

    bool Exists(string bundleName, string key);

    string? GetString(string bundleName, string key);

    IReadOnlyDictionary<string, int>? GetNamedReplacements(string bundleName, string key);

    /// <summary>The wording that fits best to the forms of what is put into the text.</summary>
    /// <param name="ignoreCase">Lets the wording choose the cases, which are then written into the forms.</param>
    string? GetBestVariation(string bundleName, string key, bool ignoreCase, LocStringAttributes[]? attributes);

    /// <summary>Adds the texts of a package file.</summary>
    Result<DeserializationError> Merge(Stream stream);

    IReadOnlyList<string> GetBundles();
}
