namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Reads the currency from the studio's plug-in on the phone. The app store's country is not available there.</summary>
public class CountryCodeProvider : ICountryCodeProvider
{
    public string? FetchIso3CountryCodeFromStoreApi() => null;

    public string? FetchCurrencyCodeFromCurrentLocale() => CountryCodeProviderPInvoke.GetCurrencyCodeFromLocale();

    public string? FetchLocaleFromCurrencyCode(string currencyCode) => CountryCodeProviderPInvoke.FindLocaleByCurrencyCode(currencyCode);
}
