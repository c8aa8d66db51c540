using System.Globalization;
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Formats numbers, amounts, dates and times in the current language.</summary>
/// <remarks>
/// The formats are texts in the bundle "QLocDateTimeFormats". If a format is missing, the methods throw a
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

    private static readonly (string Token, string Pattern)[] DateFormats =
        [("{d}", "d"), ("{dd}", "dd"), ("{m}", "M"), ("{M}", "MMMM"), ("{mm}", "MM"), ("{yyyy}", "yyyy")];

    private static readonly (string Token, string Pattern)[] TimeFormats =
    [
        ("{g}", "h"), ("{G}", "H"), ("{h}", "hh"), ("{H}", "HH"), ("{i}", "mm"), ("{mm}", "mm"), ("{s}", "s"), ("{ss}", "ss"), ("{a}", "tt"),
        ("{A}", "tt"),
    ];

    private CultureInfo Culture => localeSelector.CurrentLocale.Culture;

    /// <summary>Returns the format with the given name, or null if it does not exist.</summary>
    public string? getFormat(string type) => translator.Exists(PackageName, type) ? translator.GetOriginalString(PackageName, type) : null;

    /// <param name="type">"shortNumber" abbreviates large numbers.</param>
    /// <param name="currency">Ignored.</param>
    public string formatNumber(double raw, string type = "number", bool currency = false)
    {
        if (type != ShortNumber)
        {
            return raw.ToString("#,##0.###", Culture);
        }

        var template = CurrencyDelim;
        foreach (var entry in GetRequiredFormat(ShortNumber).Split(','))
        {
            var fields = entry.Split('|');
            if (raw >= double.Parse(fields[0], CultureInfo.InvariantCulture))
            {
                raw = Math.Truncate(raw / double.Parse(fields[1], CultureInfo.InvariantCulture));
                template = fields[2];
                break;
            }
        }

        return InsertNumber(template, formatNumber(raw));
    }

    /// <summary>Abbreviates a large number with the first matching entry of a table. Malformed entries are ignored.</summary>
    /// <param name="formatKey">
    /// The key of the table. Its entries contain a threshold, a divisor, a template and the number of decimals.
    /// </param>
    public string FormatShortFormatNumber(double raw, string bundleName, string formatKey)
    {
        foreach (var entry in translator.GetOriginalString(bundleName, formatKey)?.Split(',') ?? [])
        {
            if (entry.Split('|') is [var threshold, var divisor, var template, var decimals]
                && template.Contains(CurrencyDelim, StringComparison.Ordinal)
                && StringUtil.TryParseInvariant(threshold, out double least)
                && StringUtil.TryParseInvariant(divisor, out double part)
                && part != 0
                && raw >= least)
            {
                var digits = Math.Clamp(StringUtil.ParseInt(decimals, 0), 0, 15);
                return InsertNumber(template, Math.Round(raw / part, digits, MidpointRounding.AwayFromZero).ToString(Culture));
            }
        }

        return Math.Round(raw, MidpointRounding.AwayFromZero).ToString(Culture);
    }

    /// <param name="currencyLocale">Must be "current_locale". Other locales are not supported.</param>
    public string formatCurrency(double raw, string currencyLocale, string type = "number") => currencyLocale == CurrentLocale
        ? InsertNumber(GetRequiredFormat(Currency), formatNumber(raw, type))
        : throw new NotImplementedException($"Amounts are written for '{CurrentLocale}' alone, not for '{currencyLocale}'.");

    public string formatDate(DateTime date, string type = Date) => FormatDateTime(date, type, Date, DateFormats);

    public string formatTime(DateTime date, string type = Time) => FormatDateTime(date, type, Time, TimeFormats);

    /// <summary>Returns the number of seconds as it is. The other parameters are ignored.</summary>
    public string formatDuration(int raw, bool reqHours = true, bool hasSeconds = true) => raw.ToString(CultureInfo.InvariantCulture);

    private static string InsertNumber(string template, string number) => template.Replace(CurrencyDelim, number, StringComparison.Ordinal);

    private string GetRequiredFormat(string type) =>
        getFormat(type)
        ?? throw new KeyNotFoundException($"The bundle '{PackageName}' has no '{type}' for {localeSelector.CurrentLocale.Code}.");

    private string FormatDateTime(DateTime date, string type, string typeDefault, (string Token, string Pattern)[] tokens)
    {
        var pattern = getFormat(type) ?? GetRequiredFormat(typeDefault);
        foreach (var (token, letters) in tokens)
        {
            pattern = pattern.Replace(token, letters, StringComparison.Ordinal);
        }

        try
        {
            // A letter alone would name one of the culture's own formats.
            return date.ToString(pattern.Length == 1 ? "%" + pattern : pattern, Culture);
        }
        catch (Exception e)
        {
            throw new FormatException(
                $"Error formatting {date:O} in {type} by {pattern} with culture {localeSelector.CurrentLocale.Code}: {e}", e);
        }
    }
}
