using System.Globalization;

namespace Outside.Phone;

/// <summary>The studio's plug-in that knows the currencies of locales: the owner's, and where one is at home.</summary>
internal sealed class StoreCurrencyClass : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        if (!PlatformServices.Phone.KnowsCurrencies)
        {
            throw new JavaException("The phone does not know its currency.");
        }

        return method switch
        {
            "getCurrencyCodeStringFromLocale" when arguments.IsEmpty => new RegionInfo(PlatformServices.Phone.Locales[0].Replace('_', '-')).ISOCurrencySymbol,
            "findLocaleByCurrencyCode" when arguments is [string currency] => FindLocale(currency),
            _ => base.Invoke(method, arguments),
        };
    }

    /// <summary>
    /// The English one of the country that gave the currency its name, if there is one. Some systems count the culture of no country among them.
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
