/*
 * Checks that the Java plugin class finds the currency code for the locale of the simulated phone.
 */
using Nexo;
using Xunit;

namespace Outside.Tests;

public sealed class StoreCurrencyTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData("en", "USD")]
    [InlineData("sv", "SEK")]
    [InlineData("en_GB", "GBP")]
    public void TheCurrencyIsFoundForLocalesWithAndWithoutARegion(string locale, string expectedCurrency)
    {
        // Set before the plugin is called. A bare language needs a default region: "sv" must give
        // SEK.
        PlatformServices.Phone.Locales = [locale];
        var plugin = PlatformServices.Java.GetClass("com.vrelworks.plugin.StoreCurrencyCodePlugin");

        Assert.Equal(expectedCurrency, plugin.CallStatic<string>("getCurrencyCodeStringFromLocale"));
    }
}
