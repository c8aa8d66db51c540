namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Provides the country and currency of the player's purchases. Results are null if the device does not report them.</summary>
public interface ICountryCodeProvider
{
    /// <summary>Returns the three-letter country code of the device's app store.</summary>
    string? FetchIso3CountryCodeFromStoreApi();

    /// <summary>Returns the currency code of the device's locale, such as "EUR".</summary>
    string? FetchCurrencyCodeFromCurrentLocale();

    /// <summary>Returns a locale that uses the given currency, such as "en_US".</summary>
    string? FetchLocaleFromCurrencyCode(string currencyCode);
}
