using System.Globalization;
using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.QWebStore;
using Xunit;

namespace Framework.Tests.Store.Web;

/// <summary>Tests which country and currency are used for a purchase.</summary>
public sealed class LocalizationResolverTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// All purchases in euros use Germany, and all purchases in dollars use the United States. The phone's currency is used only if the
    /// country is unknown or has no currency in the web store, such as Antarctica ("ATA").
    /// </summary>
    [Theory]
    [InlineData("che", null, "de-DE", null, "CHE CHF")]
    [InlineData("srb", "CHF", "de-DE", null, "DEU EUR")]
    [InlineData("isl", null, "de-DE", null, "USA USD")]
    [InlineData("ATA", "CHF", "de-DE", "NZD", "ATA NZD")]
    [InlineData("ATA", null, "de-DE", null, "USA USD")]
    [InlineData(null, "chf", "de-DE", null, "CHE CHF")]
    [InlineData(null, "eur", "ja-JP", null, "DEU EUR")]
    [InlineData(null, "XXX", "ja-JP", null, "JPN JPY")]
    [InlineData(null, null, "ja-JP", "SEK", "JPN JPY")]
    [InlineData("", "", "ja", "SEK", "USA SEK")]
    [InlineData(null, null, "ja", null, "USA USD")]
    public void TheCountryComesFromTheShopThenTheGameThenTheLocale(
        string? shopCountry, string? gameCurrency, string locale, string? phoneCurrency, string expectedCountryAndCurrency)
    {
        Device.Culture = CultureInfo.GetCultureInfo(locale);
        var resolver = new LocalizationResolver(new FakeCountryCodeProvider(shopCountry, phoneCurrency), Logger.Global);
        var localization = resolver.Resolve(gameCurrency);
        Assert.Equal(expectedCountryAndCurrency, $"{localization.Iso3CountryCode} {localization.Iso3Currency}");
    }

    private sealed class FakeCountryCodeProvider(string? shopCountry, string? currency) : ICountryCodeProvider
    {
        public string? FetchIso3CountryCodeFromStoreApi() => shopCountry;

        public string? FetchCurrencyCodeFromCurrentLocale() => currency;

        public string? FetchLocaleFromCurrencyCode(string currencyCode) => null;
    }
}
