using System.Globalization;

namespace Outside.Phone;

/// <summary>The Java class of the studio's plug-in that converts between locales and currencies.</summary>
internal sealed class StoreCurrencyClass : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        if (!PlatformServices.Phone.SupportsCurrencies)
        {
            throw new JavaException("The phone does not know the currencies of locales.");
        }

        return method switch
        {
            "getCurrencyCodeStringFromLocale" when arguments.IsEmpty => GetCurrency(PlatformServices.Phone.Locales[0]),
            "findLocaleByCurrencyCode" when arguments is [string currency] => FindLocale(currency),
            _ => base.Invoke(method, arguments),
        };
    }

    /// <summary>
    /// Returns the currency of a locale such as "sv_SE". If the region is missing, the usual region of the language is used.
    /// </summary>
    private static string GetCurrency(string locale)
    {
        // RegionInfo alone would mistake a language for a region, and "sv" for El Salvador.
        var culture = CultureInfo.CreateSpecificCulture(locale.Replace('_', '-'));
        return new RegionInfo(culture.Name).ISOCurrencySymbol;
    }

    /// <summary>
    /// Returns a locale that uses the currency, or null if there is none. Prefers the country after which the currency is named, and then
    /// English locales.
    /// </summary>
    private static string? FindLocale(string currency) => CultureInfo.GetCultures(CultureTypes.SpecificCultures)
        .Where(static culture => culture.Name != "")
        .Select(static culture => (culture.Name, Region: new RegionInfo(culture.Name)))
        .Where(locale => locale.Region.ISOCurrencySymbol == currency)
        .OrderByDescending(locale => currency.StartsWith(locale.Region.TwoLetterISORegionName, StringComparison.Ordinal))
        .ThenByDescending(static locale => locale.Name.StartsWith("en-", StringComparison.Ordinal))
        .ThenBy(static locale => locale.Name, StringComparer.Ordinal)
        .FirstOrDefault().Name?.Replace('-', '_');
}
