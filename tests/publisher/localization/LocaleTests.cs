/*
 * Checks how locale codes are parsed, compared and resolved to a supported language.
 * LocaleSelector maps a requested code to one of its registered locales and raises an event when
 * the current one changes, while DeviceLocale chooses from a given list by the preferences of the
 * phone. A selector that has just been created already knows en_US and uses it as the current
 * locale, which several tests rely on.
 */
using System.Globalization;
using Outside;
using Publisher.Tests.Kernel;
using Quenza.Content.QLocalization;
using Xunit;

namespace Publisher.Tests.Localization;

public class LocaleTests : PublisherTestBase
{
    /// <summary>
    /// An override for the code takes precedence. Otherwise, a locale with the same language is selected, unless the code has no region or
    /// its language is in upper case.
    /// </summary>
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
    public void ALocaleCodeSelectsTheNearestLanguage(string requestedCode, string? expectedCode)
    {
        var selector = new LocaleSelector();
        foreach (var registeredCode in new[] { "fil_PH", "sv-SE", "pt_BR", "pt_PT", "zh_CN" })
        {
            selector.RegisterLocale(new Locale(registeredCode));
        }

        // The overrides are given in lower case but also apply to pt_XX and zh_Hant_TW. pt_AO has
        // no override and gets pt_BR, which was registered before pt_PT.
        selector.RegisterLocaleOverride("pt_xx", "pt_PT");
        selector.RegisterLocaleOverride("zh_hant", "zh_CN");

        Assert.Equal(expectedCode, selector.GetLocale(requestedCode)?.Code);
    }

    [Fact]
    public void ALocaleChangeReportsThePreviousLocale()
    {
        var selector = new LocaleSelector();
        selector.RegisterLocale(new Locale("fr_FR"));
        var changes = new List<string>();
        // The handler reads CurrentLocale while the event is raised, so the selector has to switch
        // before it notifies, and the previous locale is available only from the arguments.
        selector.LocaleChanged += (_, args) => changes.Add($"{args.PrevLocale} to {selector.CurrentLocale}");
        selector.ChangeLocale("fr_FR");
        Assert.Equal(["en_US to fr_FR"], changes);

        // Selecting the same locale again also raises the event, but registering it again does not.
        selector.ChangeLocale("fr_FR");
        selector.RegisterLocale(new Locale("fr_FR"));
        Assert.Equal(["en_US to fr_FR", "fr_FR to fr_FR"], changes);
    }

    [Fact]
    public void AChangeToAnUnknownLanguageIsIgnored()
    {
        var selector = new LocaleSelector();
        selector.RegisterLocale(new Locale("fr_FR"));
        // fr_CA is not registered but finds fr_FR by its language. This moves the selector away
        // from its default, so the next line can tell an ignored change from a fallback to en_US.
        Assert.Equal("fr_FR", selector.ChangeLocale("fr_CA").Code);
        Assert.Equal("fr_FR", selector.ChangeLocale("xx_YY").Code);
    }

    /// <summary>
    /// The check must not depend on the case of the code, as AR_eg shows.
    /// </summary>
    [Theory]
    [InlineData("AR_eg", true)]
    [InlineData("he_IL", true)]
    [InlineData("fa_IR", false)]
    [InlineData("de_DE", false)]
    public void OnlyArabicAndHebrewAreWrittenFromRightToLeft(string localeCode, bool isRightToLeft) =>
        Assert.Equal(isRightToLeft, new Locale(localeCode).IsRtl);

    /// <summary>
    /// These are two instances, so they have to be compared by value. The separator must not
    /// matter, although Code keeps it, as sv-SE shows above.
    /// </summary>
    [Fact]
    public void ALocaleCodeCanContainAHyphen() => Assert.Equal(new Locale("en_US"), new Locale("en-US"));

    /// <summary>
    /// The constructor throws for a code that ChangeLocale merely ignores, so unchecked codes
    /// should go through the selector.
    /// </summary>
    [Fact]
    public void AnUnknownLocaleCodeIsRejected() => Assert.Throws<CultureNotFoundException>(static () => new Locale("xx_YY"));

    /// <summary>The names differ between operating systems, so the locale has its own copy of the culture.</summary>
    [Fact]
    public void ThaiDatesHaveTheSameNamesOnEverySystem()
    {
        // The first of January 2023 is a Sunday, so the pattern covers a day name and a month
        // name. GetCultureInfo returns a shared, cached object, and the locale must not hand out
        // that one.
        var thaiCulture = new Locale("th_TH").Culture;
        Assert.Equal("อาทิตย์ 1 มกราคม", new DateTime(2023, 1, 1).ToString("dddd d MMMM", thaiCulture));
        Assert.NotSame(CultureInfo.GetCultureInfo("th-TH"), thaiCulture);
    }

    /// <summary>If any region is accepted, the first locale with a preferred language is selected.</summary>
    [Theory]
    [InlineData("en_gb", false, "en_GB")]
    [InlineData("en_gb", true, "en_US")]
    [InlineData("fr_ca en_gb", false, "en_GB")]
    [InlineData("fr_ca en_au", false, "fr_FR")]
    [InlineData("ja_jp", false, "en_US")]
    public void ThePreferredLanguageWins(string preferred, bool acceptsAnyRegion, string expected) => Assert.Equal(
        expected,
        DeviceLocale.GetBestLocaleCode(
            preferred.Split(' '), [new Locale("en_US"), new Locale("en_GB"), new Locale("fr_FR")], acceptsAnyRegion));

    [Fact]
    public void TheDeviceLocaleComesFromThePhone()
    {
        // The order expresses the preference. The first code is reported as it is, but no French
        // locale is offered below, so the second one decides, and de finds de_DE without a region.
        PlatformServices.Phone.Locales = ["fr_CA", "de"];

        Assert.Equal("fr_CA", DeviceLocale.GetDeviceLocaleCode());
        Assert.Equal("de_DE", DeviceLocale.GetBestDeviceLocale([new Locale("en_US"), new Locale("de_DE")], cultureAgnostic: false));
    }
}
