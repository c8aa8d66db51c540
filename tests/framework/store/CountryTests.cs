using System.Globalization;
using Nexo;
using Nexo.Tests;
using Vrelworks.Framework.Services.IAP.Standalone;
using Xunit;

namespace Framework.Tests.Store;

/// <summary>Compares the table of countries with the platform's data.</summary>
public sealed class CountryTests
{
    /// <summary>Countries that the platform does not know or describes differently.</summary>
    private const string DifferentCountries = "AC AN AQ BL BT CC CS IC PS TA TL UK XK";

    /// <summary>Countries for which the platform has no culture, or none with their own code.</summary>
    private const string CountriesWithoutCulture = "AC AQ BV CS GS HM SJ TA TF UK AN CC";

    [Fact]
    public void CountriesMatchThePlatformsData()
    {
        Wine.SkipTest("it does not know all countries.");
        Assert.All(CountryData.GetCountryInfoList(), static country =>
        {
            Assert.True(country.IsValid());
            var code = country.CountryCode!;
            if (!DifferentCountries.Contains(code, StringComparison.Ordinal))
            {
                var region = new RegionInfo(code == "EH" ? "ar-EH" : code);
                Assert.Equal(NormalizeName(region.EnglishName), NormalizeName(country.Name!));
                if (!HasOwnCurrency(country.CurrencyCode!, code))
                {
                    Assert.Equal(region.ISOCurrencySymbol, country.CurrencyCode);
                }
            }

            if (!CountriesWithoutCulture.Contains(code, StringComparison.Ordinal))
            {
                var language = country.DefaultLocale![..^3];
                var region = country.DefaultLocale[^2..];
                Assert.Contains(CultureInfo.GetCultures(CultureTypes.SpecificCultures), culture =>
                    culture.TwoLetterISOLanguageName == language && culture.Name.EndsWith($"-{region}", StringComparison.Ordinal));
            }
        });
    }

    [Fact]
    public void TheTableIsCompleteAndOrdered()
    {
        var countries = CountryData.GetCountryInfoList();
        Assert.Equal(255, countries.Count);
        Assert.Equal(255, countries.Select(static country => country.CountryCode).Distinct().Count());
        Assert.Equal(new CountryInfo("United States", "USD", "US", "en_US"), CountryData.GetDefault());
        Assert.Equal("UK", countries.First(static country => country.Name == "United Kingdom").CountryCode);
        Assert.Equal("Clipperton Island", countries.First(static country => country.CountryCode == "CC").Name);
        Assert.NotSame(countries, CountryData.GetCountryInfoList());
    }

    [Fact]
    public void ACountryCanBeSerialized()
    {
        var country = CountryData.GetDefault();
        const string json = """{"Name":"United States","CurrencyCode":"USD","CountryCode":"US","DefaultLocale":"en_US"}""";
        Assert.Equal(json, RecordJson.Write(country));
        Assert.Equal(country, RecordJson.Read<CountryInfo>(json.Replace("Code", "code", StringComparison.Ordinal)));
        Assert.True((country with { Name = "" }).IsValid());
        Assert.False((country with { DefaultLocale = "" }).IsValid());
    }

    /// <summary>
    /// Returns whether the currency is or was the country's own one. The platform changes its data when a country changes its currency. The
    /// code of a country's own currency begins with the country code, and the platform still knows the name of a former currency.
    /// </summary>
    private static bool HasOwnCurrency(string currency, string country)
    {
        // Both countries kept the currency of the Netherlands Antilles, to which they belonged.
        var owner = country is "CW" or "SX" ? "AN" : country;
        return currency.StartsWith(owner, StringComparison.Ordinal) && new RegionInfo($"en-{owner}-u-cu-{currency}").CurrencyEnglishName != currency;
    }

    /// <summary>Removes the differences between the platform's country names and ours.</summary>
    private static string NormalizeName(string name) => name
        .Replace("&", "and", StringComparison.Ordinal).Replace("St. ", "Saint ", StringComparison.Ordinal)
        .Replace(" SAR China", "", StringComparison.Ordinal).Replace(" (Burma)", "", StringComparison.Ordinal)
        .Replace("Türkiye", "Turkey", StringComparison.Ordinal)
        .Replace("the ", "", StringComparison.Ordinal).Replace("Island ", "", StringComparison.Ordinal).ToUpperInvariant();
}
