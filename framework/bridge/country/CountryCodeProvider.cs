namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Reads the currency from the studio's plug-in on the phone. The plug-in does not provide the country of the app store.</summary>
public class CountryCodeProvider : ICountryCodeProvider
{
    public string? FetchIso3CountryCodeFromStoreApi() => null;

    public string? FetchCurrencyCodeFromCurrentLocale() => CountryCodeProviderPInvoke.GetCurrencyCodeFromLocale();

    public string? FetchLocaleFromCurrencyCode(string currencyCode) => CountryCodeProviderPInvoke.FindLocaleByCurrencyCode(currencyCode);
}
