/*
 * Tries several sources in turn and lets the first usable one decide. The country comes from the
 * shop, else from the currency the game passed in, else from the language. The currency then
 * follows from the country map, else from the phone's locale, else it is USD. Last, the currency
 * may replace the country.
 */
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>Finds out in which country and currency a player buys: that of his shop, else of his language.</summary>
internal sealed class PurchasePlace(ICountryCodeProvider phone, Logger logger)
{
    private static IReadOnlyDictionary<string, string> Currencies => QWebStoreServiceConsts.CountryCurrencyCodeMap;

    /// <param name="storeCurrency">As far as the game knows it.</param>
    public LocalizationInfo Find(string? storeCurrency)
    {
        var locale = ApplicationInfo.CurrentLocale;
        var country = phone.FetchIso3CountryCodeFromStoreApi()?.ToUpperInvariant();
        string? currency;
        if (string.IsNullOrEmpty(country))
        {
            currency = storeCurrency?.ToUpperInvariant();
            if (!string.IsNullOrEmpty(currency))
            {
                // If no country has this currency, the default entry's null key leaves country
                // null, and the language decides below.
                country = Currencies.FirstOrDefault(entry => entry.Value == currency).Key;
                logger.Debug($"Currency code is provided from client: Currency={currency}, Country={country}");
            }
        }
        else if (!Currencies.TryGetValue(country, out currency))
        {
            logger.Warn("Iso3CountryCode couldn't find in codeMap: " + country);
        }

        if (string.IsNullOrEmpty(country))
        {
            country = Util.GetIso3Country(locale).ToUpperInvariant();
            // Replaces a currency from the game that matched no country, so that currency and
            // country belong together.
            currency = Currencies.GetValueOrDefault(country);
        }

        currency = string.IsNullOrEmpty(currency) ? phone.FetchCurrencyCodeFromCurrentLocale() : currency;
        currency = string.IsNullOrEmpty(currency) ? "USD" : currency;
        // Example: a shop country whose mapped currency is EUR is returned as DEU, even if the
        // shop reported another country.
        country = currency switch
        {
            "USD" => "USA",
            "EUR" => "DEU",
            _ => string.IsNullOrEmpty(country) ? "USA" : country,
        };
        logger.Debug($"Final Localization: Locale={locale}, CurrencyCode={currency}, CountryCode={country}");
        return new LocalizationInfo(locale, currency, country);
    }
}
