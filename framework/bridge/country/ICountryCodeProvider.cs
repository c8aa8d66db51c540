namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Knows in which country and currency the player buys; none where the device does not tell.</summary>
public interface ICountryCodeProvider
{
    /// <summary>The country of the device's shop in three letters.</summary>
    string? FetchIso3CountryCodeFromStoreApi();

    /// <summary>The currency of the device's locale, such as "EUR".</summary>
    string? FetchCurrencyCodeFromCurrentLocale();

    /// <summary>A locale in which a currency is at home, such as "en_US".</summary>
    string? FetchLocaleFromCurrencyCode(string currencyCode);
}
