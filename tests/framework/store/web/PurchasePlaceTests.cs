/*
 * Checks the country and currency chosen for a purchase when the shop, the game, the device
 * language and the phone give different answers. Each row goes through one theory: a Phone
 * supplies the shop country and phone currency, PurchasePlace.Find gets the game's currency, and
 * the resulting pair is compared.
 */
using System.Globalization;
using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.QWebStore;
using Xunit;

namespace Framework.Tests.Store.Web;

/// <summary>In which country and currency a player buys.</summary>
public sealed class PurchasePlaceTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// Null means that a source gives nothing. In the row "srb" with "CHF", the shop's country
    /// decides, so the result is DEU EUR and the game's currency is ignored.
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
    public void TheShopCountsBeforeTheGameAndTheGameBeforeTheLanguage(string? shop, string? game, string locale, string? phone, string expected)
    {
        // The culture is set before the search because it is a fallback: "XXX" matches no country,
        // so "ja-JP" leads to JPN JPY.
        Device.Culture = CultureInfo.GetCultureInfo(locale);
        var place = new PurchasePlace(new Phone(shop, phone), Logger.Global).Find(game);
        Assert.Equal(expected, $"{place.Iso3CountryCode} {place.Iso3Currency}");
    }

    private sealed class Phone(string? shop, string? currency) : ICountryCodeProvider
    {
        public string? FetchIso3CountryCodeFromStoreApi() => shop;

        public string? FetchCurrencyCodeFromCurrentLocale() => currency;

        public string? FetchLocaleFromCurrencyCode(string currencyCode) => null;
    }
}
