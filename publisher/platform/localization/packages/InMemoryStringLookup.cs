using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Stores all packages of a language in memory, merged into one. Not thread-safe.</summary>
public class InMemoryStringLookup(IStringPackageSerializer serializer) : IStringLookup
{
    private static readonly LocStringAttributes BaseFormOfNouns = new() { Article = Article.Indefinite, Plural = Plural.Singular };

    private LocPackage? _locPackage;

    public LocStringAttributes GetStringAttributes(string bundleName, string key) => Find(bundleName, key)?.Attributes ?? default;

    public LocStringAttributes? GetReplacementAttributes(string bundleName, string key, int replacementIndex) =>
        Find(bundleName, key)?.ReplacementAttributes is { } forms && replacementIndex < forms.Count ? forms[replacementIndex] : null;

    public bool Exists(string bundleName, string key) => Find(bundleName, key) != null;

    public string? GetString(string bundleName, string key) =>
        Find(bundleName, key) is { } record ? _locPackage!.GetString(record.Value) : null;

    public IReadOnlyDictionary<string, int>? GetNamedReplacements(string bundleName, string key) => Find(bundleName, key)?.NamedParameters;

    public string? GetBestVariation(string bundleName, string key, bool ignoreCase, LocStringAttributes[]? attributes)
    {
        if (Find(bundleName, key) is not { } record)
        {
            return null;
        }

        var best = record.Value;
        if (attributes != null && record.Variations is { } variations)
        {
            var bestDistance = BaseDistance(record, ignoreCase, attributes);
            foreach (var variation in variations)
            {
                if (Distance(variation.Attributes, ignoreCase, attributes) is { } distance && distance < bestDistance)
                {
                    (best, bestDistance) = (variation.StringValue, distance);
                    TakeCases(ignoreCase, attributes, variation.Attributes!);
                }
            }
        }

        return _locPackage!.GetString(best);
    }

    public Result<DeserializationError> Merge(Stream stream)
    {
        var read = serializer.Deserialize(stream, null, _locPackage, ExportVariant.Basic);
        if (!read.IsSuccessful)
        {
            return Result<DeserializationError>.Error(read.ErrorInfo);
        }

        _locPackage = read.SuccessValue;
        return Result<DeserializationError>.Success();
    }

    public IReadOnlyList<string> GetBundles() => [.. _locPackage?.Bundles.Keys ?? Enumerable.Empty<string>()];

    /// <summary>Returns how well the base text matches the required word forms. Lower values are better.</summary>
    /// <remarks>
    /// Only the base text of a noun competes with the variations. Any other base text is used only if no variation matches.
    /// </remarks>
    private static int BaseDistance(LocString record, bool ignoreCase, LocStringAttributes[] attributes)
    {
        var distance = 0;
        if (!record.Attributes.IsObject || attributes.Length != 1 || !attributes[0].Matches(BaseFormOfNouns, ignoreCase, ref distance))
        {
            return int.MaxValue;
        }

        TakeCases(ignoreCase, attributes, [BaseFormOfNouns]);
        return distance;
    }

    private static int? Distance(List<LocStringAttributes>? candidate, bool ignoreCase, LocStringAttributes[] attributes)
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

    private static void TakeCases(bool ignoreCase, LocStringAttributes[] attributes, List<LocStringAttributes> chosen)
    {
        for (var i = 0; ignoreCase && i < attributes.Length; i++)
        {
            attributes[i].Case = chosen[i].Case;
        }
    }

    private LocString? Find(string bundleName, string key) =>
        _locPackage != null && _locPackage.Bundles.TryGetValue(bundleName, out var bundle) ? bundle.Strings.GetValueOrDefault(key) : null;
}
