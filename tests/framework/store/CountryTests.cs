using System.Globalization;
using Nexo;
using Nexo.Tests;
using Vrelworks.Framework.Services.IAP.Standalone;
using Xunit;

namespace Framework.Tests.Store;

/// <summary>The table of countries against what the platform knows of them.</summary>
public sealed class CountryTests
{
    /// <summary>Rows that the platform does not have, or has otherwise.</summary>
    private const string Odd = "AC AN AQ BL BT CC CS IC PS TA TL UK XK";

    /// <summary>No culture speaks there, or not in the territory itself.</summary>
    private const string Speechless = "AC AQ BV CS GS HM SJ TA TF UK AN CC";

    [Fact]
    public void EachRowIsTrue()
    {
        Wine.SkipTest("it does not know all countries.");
        Assert.All(CountryData.GetCountryInfoList(), static country =>
        {
            Assert.True(country.IsValid());
            var code = country.CountryCode!;
            if (!Odd.Contains(code, StringComparison.Ordinal))
            {
                var region = new RegionInfo(code == "EH" ? "ar-EH" : code);
                Assert.Equal(Plain(region.EnglishName), Plain(country.Name!));
                if (!IsOrWasItsOwn(country.CurrencyCode!, code))
                {
                    Assert.Equal(region.ISOCurrencySymbol, country.CurrencyCode);
                }
            }

            if (!Speechless.Contains(code, StringComparison.Ordinal))
            {
                var (language, place) = (country.DefaultLocale![..^3], country.DefaultLocale[^2..]);
                Assert.Contains(CultureInfo.GetCultures(CultureTypes.SpecificCultures), culture =>
                    culture.TwoLetterISOLanguageName == language && culture.Name.EndsWith($"-{place}", StringComparison.Ordinal));
            }
        });
    }

    [Fact]
    public void TheTableIsWholeAndInItsOrder()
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
    public void ACountrySurvivesJson()
    {
        var country = CountryData.GetDefault();
        const string json = """{"Name":"United States","CurrencyCode":"USD","CountryCode":"US","DefaultLocale":"en_US"}""";
        Assert.Equal(json, RecordJson.Write(country));
        Assert.Equal(country, RecordJson.Read<CountryInfo>(json.Replace("Code", "code", StringComparison.Ordinal)));
        Assert.True((country with { Name = "" }).IsValid());
        Assert.False((country with { DefaultLocale = "" }).IsValid());
    }

    /// <summary>Countries change their money, and the platform follows. Their own begins with their letters and keeps its name.</summary>
    private static bool IsOrWasItsOwn(string money, string country)
    {
        // Both kept the money of the Netherlands Antilles, of which they were a part.
        var owner = country is "CW" or "SX" ? "AN" : country;
        return money.StartsWith(owner, StringComparison.Ordinal) && new RegionInfo($"en-{owner}-u-cu-{money}").CurrencyEnglishName != money;
    }

    /// <summary>The platform shortens some names, adds to others and follows when a country changes its own.</summary>
    private static string Plain(string name) => name
        .Replace("&", "and", StringComparison.Ordinal).Replace("St. ", "Saint ", StringComparison.Ordinal)
        .Replace(" SAR China", "", StringComparison.Ordinal).Replace(" (Burma)", "", StringComparison.Ordinal)
        .Replace("Türkiye", "Turkey", StringComparison.Ordinal)
        .Replace("the ", "", StringComparison.Ordinal).Replace("Island ", "", StringComparison.Ordinal).ToUpperInvariant();
}
