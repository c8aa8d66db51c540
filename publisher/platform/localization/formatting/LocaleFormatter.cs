using System.Globalization;
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Formats numbers, currency amounts, dates and times in the current language.</summary>
/// <remarks>
/// The formats are strings in the bundle "QLocDateTimeFormats". If a format is missing, the methods throw a
/// <see cref="KeyNotFoundException"/>.
/// </remarks>
public partial class LocaleFormatter(TranslatorBase translator, LocaleSelectorBase localeSelector)
{
    public const string PackageName = "QLocDateTimeFormats";
    public const string Currency = "currency";
    public const string ShortNumber = "shortNumber";
    public const string Date = "date";
    public const string Time = "time";
    public const string CurrentLocale = "current_locale";
    public const string CurrencyDelim = "{n}";

    private const int MaxDecimals = 15;

    private static readonly (string Token, string Pattern)[] DateFormats =
        [("{d}", "d"), ("{dd}", "dd"), ("{m}", "M"), ("{M}", "MMMM"), ("{mm}", "MM"), ("{yyyy}", "yyyy")];

    private static readonly (string Token, string Pattern)[] TimeFormats =
    [
        ("{g}", "h"), ("{G}", "H"), ("{h}", "hh"), ("{H}", "HH"), ("{i}", "mm"), ("{mm}", "mm"), ("{s}", "s"), ("{ss}", "ss"),
        ("{a}", "tt"), ("{A}", "tt"),
    ];

    private CultureInfo Culture => localeSelector.CurrentLocale.Culture;

    /// <summary>Returns the current language's format string with the given name, or null if it does not exist.</summary>
    public string? getFormat(string type) => translator.Exists(PackageName, type) ? translator.GetOriginalString(PackageName, type) : null;

    /// <summary>Formats a number with up to three decimals.</summary>
    /// <param name="type">"shortNumber" abbreviates large numbers.</param>
    /// <param name="currency">Ignored.</param>
    public string formatNumber(double raw, string type = "number", bool currency = false)
    {
        if (type != ShortNumber)
        {
            return raw.ToString("#,##0.###", Culture);
        }

        foreach (var entry in GetRequiredFormat(ShortNumber).Split(','))
        {
            // Each entry consists of a threshold, a divisor and a template.
            var fields = entry.Split('|');
            var threshold = double.Parse(fields[0], CultureInfo.InvariantCulture);
            if (raw >= threshold)
            {
                var divisor = double.Parse(fields[1], CultureInfo.InvariantCulture);
                var shortNumber = Math.Truncate(raw / divisor);
                return InsertNumber(template: fields[2], formatNumber(shortNumber));
            }
        }

        return formatNumber(raw);
    }

    /// <summary>
    /// Abbreviates a large number, such as "1.3K" for 1250. Uses the first table entry whose threshold the number reaches, and ignores
    /// malformed entries.
    /// </summary>
    /// <param name="formatKey">
    /// The key of the table. Its entries contain a threshold, a divisor, a template and the number of decimals.
    /// </param>
    public string FormatShortFormatNumber(double raw, string bundleName, string formatKey)
    {
        foreach (var entry in translator.GetOriginalString(bundleName, formatKey)?.Split(',') ?? [])
        {
            if (entry.Split('|') is [var thresholdText, var divisorText, var template, var decimalsText]
                && template.Contains(CurrencyDelim, StringComparison.Ordinal)
                && StringUtil.TryParseInvariant(thresholdText, out double threshold)
                && StringUtil.TryParseInvariant(divisorText, out double divisor)
                && divisor != 0
                && raw >= threshold)
            {
                var decimals = Math.Clamp(StringUtil.ParseInt(decimalsText, defaultValue: 0), 0, MaxDecimals);
                var shortNumber = Math.Round(raw / divisor, decimals, MidpointRounding.AwayFromZero);
                return InsertNumber(template, shortNumber.ToString(Culture));
            }
        }

        return Math.Round(raw, MidpointRounding.AwayFromZero).ToString(Culture);
    }

    /// <summary>Formats an amount of money with the currency format of the current locale.</summary>
    /// <param name="currencyLocale">Must be "current_locale". Other locales are not supported.</param>
    public string formatCurrency(double raw, string currencyLocale, string type = "number")
    {
        if (currencyLocale != CurrentLocale)
        {
            throw new NotImplementedException($"Amounts can only be formatted for '{CurrentLocale}', not for '{currencyLocale}'.");
        }

        return InsertNumber(GetRequiredFormat(Currency), formatNumber(raw, type));
    }

    public string formatDate(DateTime date, string type = Date) => FormatDateTime(date, type, Date, DateFormats);

    public string formatTime(DateTime date, string type = Time) => FormatDateTime(date, type, Time, TimeFormats);

    /// <summary>Returns the number of seconds unformatted. The other parameters are ignored.</summary>
    public string formatDuration(int raw, bool reqHours = true, bool hasSeconds = true) => raw.ToString(CultureInfo.InvariantCulture);

    private static string InsertNumber(string template, string number) => template.Replace(CurrencyDelim, number, StringComparison.Ordinal);

    private string GetRequiredFormat(string type) =>
        getFormat(type)
        ?? throw new KeyNotFoundException($"The bundle '{PackageName}' has no format '{type}' for {localeSelector.CurrentLocale.Code}.");

    private string FormatDateTime(DateTime date, string formatName, string defaultFormatName, (string Token, string Pattern)[] tokens)
    {
        var pattern = getFormat(formatName) ?? GetRequiredFormat(defaultFormatName);
        foreach (var (token, culturePattern) in tokens)
        {
            pattern = pattern.Replace(token, culturePattern, StringComparison.Ordinal);
        }

        try
        {
            // A single letter would be interpreted as one of the culture's standard formats.
            var format = pattern.Length == 1 ? "%" + pattern : pattern;
            return date.ToString(format, Culture);
        }
        catch (Exception e)
        {
            throw new FormatException(
                $"Error formatting {date:O} in {formatName} by {pattern} with culture {localeSelector.CurrentLocale.Code}: {e}", e);
        }
    }
}
