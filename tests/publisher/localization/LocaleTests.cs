using System.Globalization;
using Outside;
using Publisher.Tests.Kernel;
using Quenza.Content.QLocalization;
using Xunit;

namespace Publisher.Tests.Localization;

public class LocaleTests : PublisherTestBase
{
    [Theory]
    [InlineData("en_GB", "en_US")]
    [InlineData("en", null)]
    [InlineData("EN_gb", null)]
    [InlineData("fi_FI", null)]
    [InlineData("fil_ZZ", "fil_PH")]
    [InlineData("sv_FI", "sv-SE")]
    [InlineData("pt_AO", "pt_BR")]
    [InlineData("pt_XX", "pt_PT")]
    [InlineData("zh_Hant_TW", "zh_CN")]
    public void ALocaleCodeSelectsTheNearestLanguage(string code, string? expected)
    {
        var selector = new LocaleSelector();
        string[] otherLocaleCodes = ["fil_PH", "sv-SE", "pt_BR", "pt_PT", "zh_CN"];
        Array.ForEach(otherLocaleCodes, other => selector.RegisterLocale(new Locale(other)));
        selector.RegisterLocaleOverride("pt_xx", "pt_PT");
        selector.RegisterLocaleOverride("zh_hant", "zh_CN");

        Assert.Equal(expected, selector.GetLocale(code)?.Code);
    }

    [Fact]
    public void ALocaleChangeReportsThePreviousLocale()
    {
        var selector = new LocaleSelector();
        selector.RegisterLocale(new Locale("fr_FR"));
        var changes = new List<string>();
        selector.LocaleChanged += (_, change) => changes.Add($"{change.PrevLocale} {selector.CurrentLocale}");

        Assert.Equal("fr_FR", selector.ChangeLocale("fr_CA").Code);
        Assert.Equal("fr_FR", selector.ChangeLocale("xx_YY").Code);

        selector.ChangeLocale("fr_FR");
        selector.RegisterLocale(new Locale("fr_FR"));
        Assert.Equal(["en_US fr_FR", "fr_FR fr_FR"], changes);
    }

    [Fact]
    public void LocalesHaveADirectionAndACulture()
    {
        Assert.Equal(["AR_eg", "he_IL"], new[] { "AR_eg", "he_IL", "fa_IR", "de_DE" }.Where(static code => new Locale(code).IsRtl));
        Assert.Equal(new Locale("en_US"), new Locale("en-US"));
        Assert.Throws<CultureNotFoundException>(static () => new Locale("xx_YY"));

        var thai = new Locale("th_TH").Culture;
        Assert.Equal("อาทิตย์ 1 มกราคม", new DateTime(2023, 1, 1).ToString("dddd d MMMM", thai));
        Assert.NotSame(CultureInfo.GetCultureInfo("th-TH"), thai);
    }

    [Theory]
    [InlineData("en_gb", false, "en_GB")]
    [InlineData("en_gb", true, "en_US")]
    [InlineData("fr_ca en_gb", false, "en_GB")]
    [InlineData("fr_ca en_au", false, "fr_FR")]
    [InlineData("ja_jp", false, "en_US")]
    public void ThePreferredLanguageWins(string preferred, bool isAnyRegion, string expected) => Assert.Equal(
        expected,
        DeviceLocale.GetBestLocaleCode(preferred.Split(' '), [new Locale("en_US"), new Locale("en_GB"), new Locale("fr_FR")], isAnyRegion));

    [Fact]
    public void TheDeviceLocaleComesFromThePhone()
    {
        PlatformServices.Phone.Locales = ["fr_CA", "de"];

        Assert.Equal("fr_CA", DeviceLocale.GetDeviceLocaleCode());
        Assert.Equal("de_DE", DeviceLocale.GetBestDeviceLocale([new Locale("en_US"), new Locale("de_DE")], cultureAgnostic: false));
    }
}
