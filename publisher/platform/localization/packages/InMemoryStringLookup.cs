using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Stores all packages of a language in memory, merged into a single package. Not thread-safe.</summary>
public class InMemoryStringLookup(IStringPackageSerializer serializer) : IStringLookup
{
    private static readonly LocStringAttributes NounBaseForm = new() { Article = Article.Indefinite, Plural = Plural.Singular };

    private LocPackage? _package;

    public LocStringAttributes GetStringAttributes(string bundleName, string key) => FindString(bundleName, key)?.Attributes ?? default;

    public LocStringAttributes? GetReplacementAttributes(string bundleName, string key, int replacementIndex)
    {
        var attributes = FindString(bundleName, key)?.ReplacementAttributes;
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

        var bestOffset = record.Value;
        if (attributes != null && record.Variations is { } variations)
        {
            var bestDistance = GetBaseDistance(record, ignoreCase, attributes);
            foreach (var variation in variations)
            {
                var distance = GetDistance(variation.Attributes, ignoreCase, attributes);
                if (distance < bestDistance)
                {
                    bestOffset = variation.StringValue;
                    bestDistance = distance.Value;
                    CopyCases(ignoreCase, attributes, variation.Attributes!);
                }
            }
        }

        return _package!.GetString(bestOffset);
    }

    public Result<DeserializationError> Merge(Stream stream)
    {
        var packageResult = serializer.Deserialize(stream, null, _package, ExportVariant.Basic);
        if (!packageResult.IsSuccessful)
        {
            return Result<DeserializationError>.Error(packageResult.ErrorInfo);
        }

        _package = packageResult.SuccessValue;
        return Result<DeserializationError>.Success();
    }

    public IReadOnlyList<string> GetBundles() => [.. _package?.Bundles.Keys ?? Enumerable.Empty<string>()];

    /// <summary>Returns how well the base string matches the required word forms. Lower values are better.</summary>
    /// <remarks>
    /// Only the base string of a noun competes with the variations. Any other base string is used only if no variation matches.
    /// </remarks>
    private static int GetBaseDistance(LocString record, bool ignoreCase, LocStringAttributes[] attributes)
    {
        var distance = 0;
        if (!record.Attributes.IsObject || attributes.Length != 1 || !attributes[0].Matches(NounBaseForm, ignoreCase, ref distance))
        {
            return int.MaxValue;
        }

        CopyCases(ignoreCase, attributes, [NounBaseForm]);
        return distance;
    }

    /// <summary>
    /// Returns how well a variation matches the required word forms, or null if it cannot be used. Lower values are better.
    /// </summary>
    private static int? GetDistance(List<LocStringAttributes>? candidate, bool ignoreCase, LocStringAttributes[] attributes)
    {
        if (candidate?.Count != attributes.Length)
        {
            return null;
        }

        var distance = 0;
        for (var i = 0; i < attributes.Length; i++)
        {
            if (!attributes[i].Matches(candidate[i], ignoreCase, ref distance))
            {
                return null;
            }
        }

        return distance;
    }

    /// <summary>Writes the grammatical cases of the chosen variation into the attributes, if the variation determines the cases.</summary>
    private static void CopyCases(bool ignoreCase, LocStringAttributes[] attributes, List<LocStringAttributes> chosenForms)
    {
        if (!ignoreCase)
        {
            return;
        }

        for (var i = 0; i < attributes.Length; i++)
        {
            attributes[i].Case = chosenForms[i].Case;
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
