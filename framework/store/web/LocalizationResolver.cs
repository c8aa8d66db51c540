using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>
/// Determines the player's country and currency from their shop, or from their language if the shop does not provide them.
/// </summary>
internal sealed class LocalizationResolver(ICountryCodeProvider countryCodeProvider, Logger logger)
{
    private static IReadOnlyDictionary<string, string> CurrencyByCountry => QWebStoreServiceConsts.CountryCurrencyCodeMap;

    /// <summary>Returns the player's language, currency and country for the web store.</summary>
    /// <param name="storeCurrency">The currency of the player's store, or null if the game does not know it.</param>
    public LocalizationInfo Resolve(string? storeCurrency)
    {
        var locale = ApplicationInfo.CurrentLocale;
        var country = DetermineCountry(locale, storeCurrency);
        var currency = DetermineCurrency(country);

        // Purchases in one of these currencies always use the same country.
        country = currency switch
        {
            "USD" => "USA",
            "EUR" => "DEU",
            _ => string.IsNullOrEmpty(country) ? "USA" : country,
        };
        logger.Debug($"Final Localization: Locale={locale}, CurrencyCode={currency}, CountryCode={country}");
        return new LocalizationInfo(locale, currency, country);
    }

    /// <summary>
    /// Returns the country of the player's store. If it is unknown, uses a country with the store's currency or the country of the
    /// language.
    /// </summary>
    private string DetermineCountry(string locale, string? storeCurrency)
    {
        var storeCountry = countryCodeProvider.FetchIso3CountryCodeFromStoreApi()?.ToUpperInvariant();
        if (string.IsNullOrEmpty(storeCountry))
        {
            return FindCountryByCurrency(storeCurrency?.ToUpperInvariant()) ?? Util.GetIso3Country(locale).ToUpperInvariant();
        }

        if (!CurrencyByCountry.ContainsKey(storeCountry))
        {
            logger.Warn("Iso3CountryCode couldn't find in codeMap: " + storeCountry);
        }

        return storeCountry;
    }

    private string DetermineCurrency(string country)
    {
        var currency = CurrencyByCountry.GetValueOrDefault(country);
        if (string.IsNullOrEmpty(currency))
        {
            currency = countryCodeProvider.FetchCurrencyCodeFromCurrentLocale();
        }

        return string.IsNullOrEmpty(currency) ? "USD" : currency;
    }

    /// <summary>Returns the first country whose web store prices are in the given currency, or null if there is none.</summary>
    private string? FindCountryByCurrency(string? currency)
    {
        if (string.IsNullOrEmpty(currency))
        {
            return null;
        }

        var country = CurrencyByCountry.FirstOrDefault(entry => entry.Value == currency).Key;
        logger.Debug($"Currency code is provided from client: Currency={currency}, Country={country}");
        return country;
    }
}
