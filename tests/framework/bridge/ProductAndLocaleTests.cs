using Outside;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Bridge;

public sealed class ProductAndLocaleTests : BackendTest
{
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
    public void ProductsWithTheSameContentsAreEqual(string change, bool areEqual)
    {
        const string Json = """{"productCode":"gems","price":1.99,"tags":["x","y"],"adjustments":{"gem":5}}""";
        var first = new VIAPProduct();
        var second = new VIAPProduct();
        first.FromJson(Json);
        second.FromJson(Json);
        Assert.Equal(first, second.Duplicate<VIAPProduct>());
        second.FromJson(change);
        Assert.Equal(areEqual, first.Equals(second));
    }

    [Theory]
    [InlineData("de_AT", "EUR", "USD", "en_US")]
    [InlineData("ja_JP", "JPY", "GBP", "en_GB")]
    [InlineData("en_US", "USD", "barn", null)]
    public void TheDeviceConvertsLocalesAndCurrencies(string locale, string currency, string other, string? home)
    {
        PlatformServices.Phone.Locales = [locale];
        var provider = new CountryCodeProvider();
        Assert.Equal(currency, provider.FetchCurrencyCodeFromCurrentLocale());
        Assert.Equal(home, provider.FetchLocaleFromCurrencyCode(other));

        PlatformServices.Phone.SupportsCurrencies = false;
        Assert.Null(provider.FetchCurrencyCodeFromCurrentLocale());
        Assert.Null(provider.FetchLocaleFromCurrencyCode(other));
        Assert.Contains(Console.Lines, static line => line.Contains("Getting currency code has failed with an exception: "));
    }

    [Theory]
    [InlineData("de_DE", "DEU")]
    [InlineData("en-US", "USA")]
    [InlineData("ar", "")]
    [InlineData("moo_COW", "")]
    [InlineData("", "")]
    public void TheCountryIsReadFromTheLocale(string locale, string country) => Assert.Equal(country, Util.GetIso3Country(locale));
}
