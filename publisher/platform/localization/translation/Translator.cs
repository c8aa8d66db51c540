using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Translates texts with the bundles that have been loaded for a locale. Must be used on the main thread.</summary>
/// <remarks>A missing text is replaced by its key, never by a text of another locale.</remarks>
public partial class Translator(LocalizationSettings localizationSettings, TranslatorSettings translatorSettings) : TranslatorBase
{
    private const string TranslatingFailed = "Error translating {0}/{1} for {2}.";
    private const string TokenFailed = "Error creating token for {0}/{1}.";
    private const string ExistsFailed = "Error checking if {0}/{1} exists.";

    private readonly Dictionary<Locale, OrderedDictionary<string, ILocalizer>> _localizers = [];

    public override LookupStringInterceptor? LookupStringInterceptor { get; set; }

    private Locale Current => translatorSettings.LocaleSelector.CurrentLocale;

    public override string? T(string bundleName, string key, params object?[]? replacements) => T(Current, bundleName, key, replacements);

    public override string? T(Locale locale, string bundleName, string key, params object?[]? replacements)
    {
        try
        {
            LookupStringInterceptor?.Invoke(ref locale, ref bundleName, ref key, ref replacements);
            return Find(locale, bundleName) is { } localizer
                ? localizer.Translate(bundleName, key, replacements)
                : FailToTranslate(null, locale, bundleName, key);
        }
        catch (Exception e)
        {
            return FailToTranslate(e, locale, bundleName, key);
        }
    }

    public override string? TNamed(string bundleName, string key, IReadOnlyDictionary<string, object?>? namedReplacements) =>
        TNamed(Current, bundleName, key, namedReplacements);

    public override string? TNamed(Locale locale, string bundleName, string key, IReadOnlyDictionary<string, object?>? namedReplacements)
    {
        if (Find(locale, bundleName) is not { } localizer)
        {
            return FailToTranslate(null, locale, bundleName, key);
        }

        object?[]? replacements = null;
        if (namedReplacements != null && localizer.GetNamedReplacements(bundleName, key) is { } places)
        {
            replacements = new object?[places.Count];
            foreach (var (name, value) in namedReplacements)
            {
                if (!places.TryGetValue(name, out var place))
                {
                    continue;
                }

                if ((uint)place >= replacements.Length)
                {
                    return FailToTranslate(null, locale, bundleName, key);
                }

                replacements[place] = value;
            }
        }

        return T(locale, bundleName, key, replacements);
    }

    public override string? TNamed2(string bundleName, string key, params object?[]? namedReplacements) =>
        TNamed2(Current, bundleName, key, namedReplacements);

    public override string? TNamed2(Locale locale, string bundleName, string key, params object?[]? namedReplacements)
    {
        if (namedReplacements?.Length % 2 == 1)
        {
            return FailToTranslate(null, locale, bundleName, key);
        }

        var values = namedReplacements == null ? null : new Dictionary<string, object?>();
        for (var i = 0; i < namedReplacements?.Length; i += 2)
        {
            values![ConvertInvariant.ToString(namedReplacements[i])] = namedReplacements[i + 1];
        }

        return TNamed(locale, bundleName, key, values);
    }

    public override string? GetOriginalString(string bundleName, string key)
    {
        try
        {
            return Find(Current, bundleName) is { } localizer
                ? localizer.GetOriginalString(bundleName, key)
                : FailToTranslate(null, Current, bundleName, key);
        }
        catch (Exception e)
        {
            return FailToTranslate(e, Current, bundleName, key);
        }
    }

    public override string Truncate(string str, int limit, int modRange) =>
        _localizers.TryGetValue(Current, out var bundles) && bundles.Count > 0 ? bundles.GetAt(0).Value.Truncate(str, limit, modRange) : str;

    public override bool Exists(string bundleName, string key) => Exists(Current, bundleName, key);

    public override bool Exists(string bundleName) => Find(Current, bundleName) != null;

    public override bool Exists(Locale locale, string bundleName, string key)
    {
        try
        {
            if (Find(locale, bundleName) is { } localizer)
            {
                return localizer.Exists(bundleName, key);
            }

            Log<Translator>.Error(ExistsFailed, bundleName, key);
        }
        catch (Exception e)
        {
            Log<Translator>.Error(e, ExistsFailed, bundleName, key);
        }

        return false;
    }

    private static string FailToTranslate(Exception? e, Locale locale, string bundleName, string key)
    {
        Log<Translator>.Error(e, TranslatingFailed, bundleName, key, locale.Code);
        return key;
    }

    private ILocalizer? Find(Locale locale, string? bundleName) =>
        !string.IsNullOrEmpty(bundleName) && _localizers.TryGetValue(locale, out var bundles) ? bundles.GetValueOrDefault(bundleName) : null;
}
