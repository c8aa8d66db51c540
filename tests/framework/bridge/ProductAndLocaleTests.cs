/*
 * Covers three lookups that need no server: the equality of store products, the device's mapping
 * between locales and currencies, and the three-letter country code of a locale. The product test
 * overlays a copy with a few changed fields and compares it with the source. The currency tests
 * configure the simulated phone first, because the provider gets its answers from there.
 */
using Outside;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Bridge;

/// <summary>Tests how products are compared, and how countries and currencies are found for a locale.</summary>
public sealed class ProductAndLocaleTests : BackendTest
{
    /// <summary>
    /// The second product is the same as the first, except for the changed fields. The stores, the order of the tags and tiny differences
    /// between prices do not matter.
    /// </summary>
    [Theory]
    [InlineData("""{"stores":["barn"]}""", true)]
    [InlineData("""{"price":1.9900001}""", true)]
    [InlineData("""{"price":1.98}""", false)]
    [InlineData("""{"tags":["y","x"]}""", true)]
    [InlineData("""{"tags":["x","z"]}""", false)]
    [InlineData("""{"tags":null}""", false)]
    [InlineData("""{"categories":[]}""", false)]
    [InlineData("""{"adjustments":{"gem":4}}""", false)]
    [InlineData("""{"valueStampText":"Best!"}""", false)]
    public void ProductsWithTheSameContentsAreEqual(string changedFields, bool areEqual)
    {
        const string productJson = """{"productCode":"gems","price":1.99,"tags":["x","y"],"adjustments":{"gem":5}}""";
        var product = new VIAPProduct();
        product.FromJson(productJson);
        var changedProduct = product.Duplicate<VIAPProduct>();
        // The untouched copy has to be equal first. A difference found below can then come only
        // from the changed fields.
        Assert.Equal(product, changedProduct);

        // Only the fields in this JSON are replaced, and the others keep their copied values. For
        // example, {"price":1.98} leaves the tags and adjustments alone, so the price alone makes
        // the products different.
        changedProduct.FromJson(changedFields);
        Assert.Equal(areEqual, product.Equals(changedProduct));
    }

    [Theory]
    [InlineData("de_AT", "EUR")]
    [InlineData("ja_JP", "JPY")]
    [InlineData("en_US", "USD")]
    public void TheDeviceKnowsTheCurrencyOfItsLocale(string locale, string expectedCurrency)
    {
        PlatformServices.Phone.Locales = [locale];
        Assert.Equal(expectedCurrency, new CountryCodeProvider().FetchCurrencyCodeFromCurrentLocale());
    }

    /// <summary>
    /// An unknown code such as "barn" gives null instead of an exception.
    /// </summary>
    [Theory]
    [InlineData("USD", "en_US")]
    [InlineData("GBP", "en_GB")]
    [InlineData("barn", null)]
    public void TheDeviceFindsALocaleThatUsesACurrency(string currency, string? expectedLocale) =>
        Assert.Equal(expectedLocale, new CountryCodeProvider().FetchLocaleFromCurrencyCode(currency));

    [Fact]
    public void ADeviceWithoutCurrenciesReturnsNull()
    {
        // The provider must catch the platform's exception itself, log it and return null for both
        // directions of the lookup.
        PlatformServices.Phone.SupportsCurrencies = false;
        var provider = new CountryCodeProvider();
        Assert.Null(provider.FetchCurrencyCodeFromCurrentLocale());
        Assert.Null(provider.FetchLocaleFromCurrencyCode("USD"));
        Assert.True(Console.Contains("Getting currency code has failed with an exception: "));
    }

    /// <summary>
    /// Both "_" and "-" separate the language from the country. A locale without a country ("ar")
    /// or with an unknown one ("COW") gives an empty string, not null.
    /// </summary>
    [Theory]
    [InlineData("de_DE", "DEU")]
    [InlineData("en-US", "USA")]
    [InlineData("ar", "")]
    [InlineData("moo_COW", "")]
    [InlineData("", "")]
    public void TheCountryIsReadFromTheLocale(string locale, string expectedCountry) =>
        Assert.Equal(expectedCountry, Util.GetIso3Country(locale));
}
