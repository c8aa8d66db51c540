/*
 * Answers lookups for one language from a single merged package, which stays null until the first
 * successful Merge call. Lookups by key go through FindString, which turns an unloaded package, an
 * unknown bundle or an unknown key into null. Records hold byte offsets instead of text, so a
 * found string is decoded from the package on each call. GetBestVariation compares the required
 * grammatical forms with those of the base string and its variations, and takes the match with the
 * smallest distance.
 */
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Stores all packages of a language in memory, merged into a single package. Not thread-safe.</summary>
public class InMemoryStringLookup(IStringPackageSerializer serializer) : IStringLookup
{
    /// <summary>
    /// Describes the base string of a noun in the same terms as a variation, so that both can
    /// compete by distance.
    /// </summary>
    private static readonly LocStringAttributes NounBaseForm = new() { Article = Article.Indefinite, Plural = Plural.Singular };

    private LocPackage? _package;

    public LocStringAttributes GetStringAttributes(string bundleName, string key) => FindString(bundleName, key)?.Attributes ?? default;

    public LocStringAttributes? GetReplacementAttributes(string bundleName, string key, int replacementIndex)
    {
        var attributes = FindString(bundleName, key)?.ReplacementAttributes;
        // A comparison with a null count is false, so a missing string, a record without a list
        // and an index past the end all return null. The index must not be negative.
        return replacementIndex < attributes?.Count ? attributes[replacementIndex] : null;
    }

    public bool Exists(string bundleName, string key) => FindString(bundleName, key) != null;

    public string? GetString(string bundleName, string key) =>
        FindString(bundleName, key) is { } record ? _package!.GetString(record.Value) : null;

    public IReadOnlyDictionary<string, int>? GetNamedReplacements(string bundleName, string key) =>
        FindString(bundleName, key)?.NamedParameters;

    public string? GetBestVariation(string bundleName, string key, bool ignoreCase, LocStringAttributes[]? attributes)
    {
        if (FindString(bundleName, key) is not { } record)
        {
            return null;
        }

        // Without forms to compare or variations to choose from, the base string is returned and
        // the caller's array is not changed, even if ignoreCase is true.
        if (attributes == null || record.Variations == null)
        {
            return _package!.GetString(record.Value);
        }

        var bestOffset = record.Value;
        var bestDistance = GetBaseDistance(record, ignoresGrammaticalCase: ignoreCase, attributes);
        // If the base distance is null, any matching variation beats the base string, which
        // remains only as the fallback. There are then no forms to copy cases from.
        List<LocStringAttributes>? bestAttributes = bestDistance == null ? null : [NounBaseForm];
        foreach (var variation in record.Variations)
        {
            var distance = GetDistance(variation.Attributes, ignoresGrammaticalCase: ignoreCase, attributes);
            // A null distance makes this comparison false, which skips variations that do not
            // match. A tie keeps the earlier candidate: with a base distance of 2 and variations
            // at 2, 1 and 1, the second variation is chosen.
            if (distance < (bestDistance ?? int.MaxValue))
            {
                bestOffset = variation.StringValue;
                bestDistance = distance;
                bestAttributes = variation.Attributes;
            }
        }

        if (ignoreCase && bestAttributes != null)
        {
            // The caller inserts the words in the grammatical cases that the chosen variation requires.
            CopyGrammaticalCases(bestAttributes, attributes);
        }

        return _package!.GetString(bestOffset);
    }

    public Result<DeserializationError> Merge(Stream stream)
    {
        // The first call passes null and keeps the package that was read. Later calls merge into
        // the existing instance. After an error result, the strings loaded before remain
        // available.
        var packageResult = serializer.Deserialize(stream, bundleName: null, _package, ExportVariant.Basic);
        if (!packageResult.IsSuccessful)
        {
            return Result<DeserializationError>.Error(packageResult.ErrorInfo);
        }

        _package = packageResult.SuccessValue;
        return Result<DeserializationError>.Success();
    }

    public IReadOnlyList<string> GetBundles() => [.. _package?.Bundles.Keys ?? Enumerable.Empty<string>()];

    /// <summary>Returns how much the base string of a noun differs from the required grammatical forms.</summary>
    /// <returns>Null if the string is not a noun or does not match. The base string is then used only if no variation matches.</returns>
    private static int? GetBaseDistance(LocString record, bool ignoresGrammaticalCase, LocStringAttributes[] requiredForms)
    {
        var distance = 0;
        // The base form describes a single word, so it can only be compared with a single set of
        // required forms.
        var isNoun = record.Attributes.IsObject && requiredForms.Length == 1;
        return isNoun && requiredForms[0].Matches(NounBaseForm, ignoresGrammaticalCase, ref distance) ? distance : null;
    }

    /// <summary>Returns how much a variation differs from the required grammatical forms, or null if it cannot be used.</summary>
    private static int? GetDistance(
        List<LocStringAttributes>? variationForms, bool ignoresGrammaticalCase, LocStringAttributes[] requiredForms)
    {
        // A null list also fails this check, so a variation without forms is rejected even if no
        // forms are required.
        if (variationForms?.Count != requiredForms.Length)
        {
            return null;
        }

        var distance = 0;
        for (var i = 0; i < requiredForms.Length; i++)
        {
            // One mismatch rules out the whole variation, however well the other placeholders
            // match.
            if (!requiredForms[i].Matches(variationForms[i], ignoresGrammaticalCase, ref distance))
            {
                return null;
            }
        }

        return distance;
    }

    /// <summary>
    /// Both sides have the same length: GetDistance checks it for variations, and GetBaseDistance
    /// accepts only one required form. The array elements are changed in place, which is how the
    /// caller receives the cases.
    /// </summary>
    private static void CopyGrammaticalCases(List<LocStringAttributes> source, LocStringAttributes[] target)
    {
        for (var i = 0; i < target.Length; i++)
        {
            target[i].Case = source[i].Case;
        }
    }

    private LocString? FindString(string bundleName, string key)
    {
        if (_package == null || !_package.Bundles.TryGetValue(bundleName, out var bundle))
        {
            return null;
        }

        return bundle.Strings.GetValueOrDefault(key);
    }
}
