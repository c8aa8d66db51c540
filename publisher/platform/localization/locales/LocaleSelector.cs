using Quenza.Core.QLogger;

namespace Quenza.Content.QLocalization;

/// <summary>Stores the registered locales and the current locale.</summary>
/// <remarks>Must be used on the main thread. Events can also be subscribed to from other threads.</remarks>
public class LocaleSelector : LocaleSelectorBase
{
    private const int LanguageAndRegionLength = 5;

    private readonly OrderedDictionary<string, Locale> _locales = [];
    private readonly Dictionary<string, string> _localeOverrides = [];
    private Locale _defaultLocale;
    private Locale _currentLocale;

    /// <param name="defaultLocale">The default is "en_US".</param>
    public LocaleSelector(Locale? defaultLocale = null)
    {
        _defaultLocale = defaultLocale ?? new Locale("en_US");
        _currentLocale = _defaultLocale;
        _locales[_defaultLocale.Code] = _defaultLocale;
    }

    public override event EventHandler<LocaleChangedEventArgs>? LocaleChanged;

    public override Locale DefaultLocale => _defaultLocale;

    public override Locale CurrentLocale => _currentLocale;

    public override IReadOnlyCollection<Locale> AllLocales => _locales.Values;

    public override Locale ChangeLocale(string localeCode)
    {
        Log<LocaleSelector>.Info("Changing locale from {0} to {1}.", _currentLocale.Code, localeCode);
        if (GetLocale(localeCode) is { } locale)
        {
            var previousLocale = _currentLocale;
            _currentLocale = locale;
            LocaleChanged?.Invoke(this, new LocaleChangedEventArgs(previousLocale));
        }

        return _currentLocale;
    }

    public override void RegisterLocale(Locale locale)
    {
        Log<LocaleSelector>.Trace("Registering locale {0}.", locale);
        _locales[locale.Code] = locale;
        if (_currentLocale.Code == locale.Code)
        {
            _currentLocale = locale;
        }

        if (_defaultLocale.Code == locale.Code)
        {
            _defaultLocale = locale;
        }
    }

    public override void RegisterLocaleOverride(string deviceLocaleCode, string overrideLocaleCode)
    {
        Log<LocaleSelector>.Trace("Registering locale override {0}->{1}.", deviceLocaleCode, overrideLocaleCode);
        _localeOverrides[deviceLocaleCode] = overrideLocaleCode;
    }

    public override Locale? GetLocale(string localeCode)
    {
        var code = _localeOverrides.GetValueOrDefault(GetOverrideKey(localeCode), localeCode);
        if (_locales.TryGetValue(code, out var exactMatch))
        {
            return exactMatch;
        }

        // Only a code with a region, such as "de_AT", can be replaced by another locale of the same language.
        var languageEnd = code.IndexOf('_', StringComparison.Ordinal);
        if (languageEnd <= 0)
        {
            return null;
        }

        var language = code[..languageEnd];
        return _locales.Values.FirstOrDefault(locale => locale.Code.Split('_', '-')[0] == language);
    }

    /// <summary>Shortens a code with three parts to its language and script, such as "zh_Hant_TW" to "zh_hant".</summary>
    private static string GetOverrideKey(string localeCode)
    {
        var key = localeCode.ToLowerInvariant();
        var hasScript = key.Length > LanguageAndRegionLength && key.Contains('_');
        return hasScript ? string.Join('_', key.Split('_').Take(2)) : key;
    }
}
