using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Translates strings with the bundles that have been loaded for a locale. Must be used on the main thread.</summary>
/// <remarks>
/// If a bundle is not loaded, the keys of its strings are returned. If only a string is missing, the result depends on
/// <see cref="LocalizationSettings.MissingStringsReturnToken"/>. Strings from other locales are never used.
/// </remarks>
public partial class Translator(LocalizationSettings localizationSettings, TranslatorSettings translatorSettings) : TranslatorBase
{
    private const string TranslationErrorMessage = "Error translating {0}/{1} for {2}.";
    private const string TokenErrorMessage = "Error creating token for {0}/{1}.";
    private const string ExistsErrorMessage = "Error checking if {0}/{1} exists.";

    private readonly Dictionary<Locale, OrderedDictionary<string, ILocalizer>> _localizers = [];

    public override LookupStringInterceptor? LookupStringInterceptor { get; set; }

    private Locale CurrentLocale => translatorSettings.LocaleSelector.CurrentLocale;

    public override string? T(string bundleName, string key, params object?[]? replacements) =>
        T(CurrentLocale, bundleName, key, replacements);

    /// <summary>Returns a translated string with its numbered placeholders replaced, or the key if the bundle is not loaded.</summary>
    public override string? T(Locale locale, string bundleName, string key, params object?[]? replacements)
    {
        try
        {
            LookupStringInterceptor?.Invoke(ref locale, ref bundleName, ref key, ref replacements);
            return FindLocalizer(locale, bundleName) is { } localizer
                ? localizer.Translate(bundleName, key, replacements)
                : LogErrorAndReturnKey(locale, bundleName, key);
        }
        catch (Exception e)
        {
            return LogErrorAndReturnKey(locale, bundleName, key, e);
        }
    }

    public override string? TNamed(string bundleName, string key, IReadOnlyDictionary<string, object?>? namedReplacements) =>
        TNamed(CurrentLocale, bundleName, key, namedReplacements);

    /// <summary>Returns a translated string with its named placeholders replaced, or the key if the bundle is not loaded.</summary>
    public override string? TNamed(Locale locale, string bundleName, string key, IReadOnlyDictionary<string, object?>? namedReplacements)
    {
        if (FindLocalizer(locale, bundleName) is not { } localizer)
        {
            return LogErrorAndReturnKey(locale, bundleName, key);
        }

        object?[]? replacements = null;
        var indexesByName = localizer.GetNamedReplacements(bundleName, key);
        if (namedReplacements != null && indexesByName != null)
        {
            replacements = new object?[indexesByName.Count];
            foreach (var (name, value) in namedReplacements)
            {
                if (!indexesByName.TryGetValue(name, out var index))
                {
                    continue;
                }

                if (index < 0 || index >= replacements.Length)
                {
                    return LogErrorAndReturnKey(locale, bundleName, key);
                }

                replacements[index] = value;
            }
        }

        return T(locale, bundleName, key, replacements);
    }

    public override string? TNamed2(string bundleName, string key, params object?[]? namedReplacements) =>
        TNamed2(CurrentLocale, bundleName, key, namedReplacements);

    /// <summary>Returns a translated string with its named placeholders replaced, or the key if the bundle is not loaded.</summary>
    /// <param name="namedReplacements">Alternating names and values.</param>
    public override string? TNamed2(Locale locale, string bundleName, string key, params object?[]? namedReplacements)
    {
        if (namedReplacements == null)
        {
            return TNamed(locale, bundleName, key, namedReplacements: null);
        }

        if (namedReplacements.Length % 2 != 0)
        {
            return LogErrorAndReturnKey(locale, bundleName, key);
        }

        var valuesByName = new Dictionary<string, object?>();
        for (var i = 0; i < namedReplacements.Length; i += 2)
        {
            var name = ConvertInvariant.ToString(namedReplacements[i]);
            valuesByName[name] = namedReplacements[i + 1];
        }

        return TNamed(locale, bundleName, key, valuesByName);
    }

    public override string? GetOriginalString(string bundleName, string key)
    {
        try
        {
            return FindLocalizer(CurrentLocale, bundleName) is { } localizer
                ? localizer.GetOriginalString(bundleName, key)
                : LogErrorAndReturnKey(CurrentLocale, bundleName, key);
        }
        catch (Exception e)
        {
            return LogErrorAndReturnKey(CurrentLocale, bundleName, key, e);
        }
    }

    public override string Truncate(string str, int limit, int modRange)
    {
        if (!_localizers.TryGetValue(CurrentLocale, out var localizers) || localizers.Count == 0)
        {
            return str;
        }

        // The result depends only on the locale, so any of its localizers can be used.
        var firstLocalizer = localizers.GetAt(0).Value;
        return firstLocalizer.Truncate(str, limit, modRange);
    }

    public override bool Exists(string bundleName, string key) => Exists(CurrentLocale, bundleName, key);

    public override bool Exists(string bundleName) => FindLocalizer(CurrentLocale, bundleName) != null;

    public override bool Exists(Locale locale, string bundleName, string key)
    {
        try
        {
            if (FindLocalizer(locale, bundleName) is { } localizer)
            {
                return localizer.Exists(bundleName, key);
            }

            Log<Translator>.Error(ExistsErrorMessage, bundleName, key);
        }
        catch (Exception e)
        {
            Log<Translator>.Error(e, ExistsErrorMessage, bundleName, key);
        }

        return false;
    }

    private static string LogErrorAndReturnKey(Locale locale, string bundleName, string key, Exception? exception = null)
    {
        Log<Translator>.Error(exception, TranslationErrorMessage, bundleName, key, locale.Code);
        return key;
    }

    private ILocalizer? FindLocalizer(Locale locale, string? bundleName)
    {
        if (string.IsNullOrEmpty(bundleName) || !_localizers.TryGetValue(locale, out var localizers))
        {
            return null;
        }

        return localizers.GetValueOrDefault(bundleName);
    }
}
