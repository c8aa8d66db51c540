using Nexo;

namespace Quenza.Content.QLocalization;

/// <summary>Provides samples of each language's formats for translators to check.</summary>
public static class LocaleSamples
{
    /// <summary>The locale codes of the languages whose formats are included in the program.</summary>
    public static IReadOnlyList<string> LocaleCodes { get; } =
        ["en_US", "de_DE", "es_ES", "fr_FR", "it_IT", "ru_RU", "ja_JP", "ko_KR", "zh_CN", "zh_TW"];

    /// <summary>Returns the language name, and samples of numbers, amounts, the current date and time, and durations.</summary>
    public static IReadOnlyList<string> GetSamples(string localeCode)
    {
        var selector = new LocaleSelector(new Locale(localeCode));
        var settings = new LocalizationSettings();
        var translatorSettings = new TranslatorSettings.Builder(settings, selector, NexoQLocAssetLoader.FindResource).Build();
        var translator = new Translator(settings, translatorSettings);
        var loadResult = translator.ReloadStrings();
        if (!loadResult.IsSuccessful)
        {
            return [selector.CurrentLocale.Name, loadResult.ErrorInfo!.Message];
        }

        var formatter = new LocaleFormatter(translator, selector);
        return
        [
            selector.CurrentLocale.Name,
            formatter.formatNumber(1234567.891),
            formatter.FormatShortFormatNumber(1234567.891, LocaleFormatter.PackageName, LocaleFormatter.ShortNumber),
            formatter.formatCurrency(1299, LocaleFormatter.CurrentLocale),
            formatter.formatDate(Clock.Now),
            formatter.formatTime(Clock.Now),
            FormatDuration(new TimeSpan(days: 1, hours: 2, minutes: 23, seconds: 20), LocaleFormatter.ReltimeAgo),
            FormatDuration(TimeSpan.FromMinutes(3), LocaleFormatter.ReltimeIn),
            FormatDuration(TimeSpan.FromDays(14), LocaleFormatter.ReltimeWks),
            FormatDuration(
                TimeSpan.FromHours(1.5), LocaleFormatter.ReltimeHrs | LocaleFormatter.ReltimeDecimal | LocaleFormatter.ReltimeMedium),
            FormatDuration(
                TimeSpan.FromHours(26), LocaleFormatter.ReltimeDay | LocaleFormatter.ReltimeHrs | LocaleFormatter.ReltimeShort),
        ];

        // The flags select the direction, the units and the wording.
        string FormatDuration(TimeSpan duration, int flags) => formatter.formatRelativeTimeRaw((int)duration.TotalSeconds, flags);
    }
}
