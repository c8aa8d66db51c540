namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Asks the studio's plug-in on the phone, whose shop itself keeps the country to itself.</summary>
public class CountryCodeProvider : ICountryCodeProvider
{
    public string? FetchIso3CountryCodeFromStoreApi() => null;

    public string? FetchCurrencyCodeFromCurrentLocale() => CountryCodeProviderPInvoke.GetCurrencyCodeFromLocale();

    public string? FetchLocaleFromCurrencyCode(string currencyCode) => CountryCodeProviderPInvoke.FindLocaleByCurrencyCode(currencyCode);
}
