using System.Globalization;
using Nexo;
using Nexo.Tests;
using Vrelworks.Framework.Services.IAP.Standalone;
using Xunit;

namespace Framework.Tests.Store;

/// <summary>Compares the table of countries with the data of .NET.</summary>
public sealed class CountryTests
{
    /// <summary>The codes of countries that .NET does not know or describes differently.</summary>
    private const string DifferentCountries = "AC AN AQ BL BT CC CS IC PS TA TL UK XK";

    /// <summary>The codes of countries for which .NET has no culture, or none with the same code.</summary>
    private const string CountriesWithoutCulture = "AC AQ BV CS GS HM SJ TA TF UK AN CC";

    [Fact]
    public void NamesAndCurrenciesMatchTheDataOfDotNet()
    {
        Wine.SkipTestIfRunning("it does not know all countries.");
        foreach (var country in CountryData.GetCountryInfoList())
        {
            Assert.True(country.IsValid());
            var code = country.CountryCode!;
            if (DifferentCountries.Contains(code, StringComparison.Ordinal))
            {
                continue;
            }

            // .NET knows Western Sahara only together with a language.
            var region = new RegionInfo(code == "EH" ? "ar-EH" : code);
            Assert.Equal(NormalizeName(region.EnglishName), NormalizeName(country.Name!));

            // .NET replaces a currency as soon as the country does, so the table may still contain the earlier one.
            if (!IsNationalCurrency(country.CurrencyCode!, code))
            {
                Assert.Equal(region.ISOCurrencySymbol, country.CurrencyCode);
            }
        }
    }

    [Fact]
    public void ThePlatformKnowsTheLocaleOfEachCountry()
    {
        Wine.SkipTestIfRunning("it does not know all countries.");
        var cultures = CultureInfo.GetCultures(CultureTypes.SpecificCultures);
        foreach (var country in CountryData.GetCountryInfoList())
        {
            if (CountriesWithoutCulture.Contains(country.CountryCode!, StringComparison.Ordinal))
            {
                continue;
            }

            // A locale consists of a language and a region, such as "en_US".
            var language = country.DefaultLocale![..^3];
            var region = country.DefaultLocale[^2..];
            Assert.Contains(cultures, culture =>
                culture.TwoLetterISOLanguageName == language && culture.Name.EndsWith($"-{region}", StringComparison.Ordinal));
        }
    }

    [Fact]
    public void TheTableContainsEachCountryOnce()
    {
        const int countryCount = 255;
        var countries = CountryData.GetCountryInfoList();
        Assert.Equal(countryCount, countries.Count);
        Assert.Equal(countryCount, countries.Select(static country => country.CountryCode).Distinct().Count());

        // For these countries, the table does not use the codes of the ISO standard.
        Assert.Equal("UK", countries.First(static country => country.Name == "United Kingdom").CountryCode);
        Assert.Equal("Clipperton Island", countries.First(static country => country.CountryCode == "CC").Name);

        // Callers may change the list that they receive.
        Assert.NotSame(countries, CountryData.GetCountryInfoList());
    }

    [Fact]
    public void TheDefaultCountryIsTheUnitedStates() =>
        Assert.Equal(new CountryInfo("United States", "USD", "US", "en_US"), CountryData.GetDefault());

    [Fact]
    public void ACountryCanBeSerialized()
    {
        var country = CountryData.GetDefault();
        const string json = """{"Name":"United States","CurrencyCode":"USD","CountryCode":"US","DefaultLocale":"en_US"}""";
        Assert.Equal(json, RecordJson.Write(country));

        // The case of the names does not matter.
        Assert.Equal(country, RecordJson.Read<CountryInfo>(json.Replace("Code", "code", StringComparison.Ordinal)));
    }

    [Fact]
    public void ACountryNeedsALocaleButNoName()
    {
        var country = CountryData.GetDefault();
        Assert.True((country with { Name = "" }).IsValid());
        Assert.False((country with { DefaultLocale = "" }).IsValid());
    }

    /// <summary>
    /// Returns whether the country has issued the currency itself, now or earlier. The code of such a currency begins with the country
    /// code.
    /// </summary>
    private static bool IsNationalCurrency(string currencyCode, string countryCode)
    {
        // Both countries kept the currency of the Netherlands Antilles, to which they belonged.
        var ownerCode = countryCode is "CW" or "SX" ? "AN" : countryCode;
        if (!currencyCode.StartsWith(ownerCode, StringComparison.Ordinal))
        {
            return false;
        }

        // .NET still knows the names of earlier currencies. For an unknown currency, it returns the code instead of a name.
        var currencyName = new RegionInfo($"en-{ownerCode}-u-cu-{currencyCode}").CurrencyEnglishName;
        return currencyName != currencyCode;
    }

    /// <summary>Removes the known differences between the country names of .NET and those of the table.</summary>
    private static string NormalizeName(string name) => name
        .Replace("&", "and", StringComparison.Ordinal).Replace("St. ", "Saint ", StringComparison.Ordinal)
        .Replace(" SAR China", "", StringComparison.Ordinal).Replace(" (Burma)", "", StringComparison.Ordinal)
        .Replace("Türkiye", "Turkey", StringComparison.Ordinal)
        .Replace("the ", "", StringComparison.Ordinal).Replace("Island ", "", StringComparison.Ordinal).ToUpperInvariant();
}
