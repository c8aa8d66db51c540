/*
 * Formats dates, numbers, currencies and durations in many languages and compares the results with
 * literal texts. CreateFormatter joins a locale selector, a translator and a LocaleFormatter, and
 * loads the texts before it returns, since the formatter takes its patterns from the translator.
 * Resources come from NexoQLocAssetLoader or, for single date formats, from a small package that
 * is serialized in memory. One test builds the same services through Qdk.Builder instead, with and
 * without a resource loader.
 */
using Publisher.Tests.Kernel;
using Quenza.Content.QLocalization;
using Quenza.Core;
using Xunit;

namespace Publisher.Tests.Localization;

/// <summary>Tests the formatter with the text that ships with the program.</summary>
public class FormatterTests : PublisherTestBase
{
    /// <summary>
    /// Day and month have one digit and the hour is after noon, so the results show whether zeros
    /// are added (2, not 02) and whether the clock has 12 or 24 hours (7:05 PM or 19:05).
    /// </summary>
    private static readonly DateTime Evening = new(2026, 3, 2, 19, 5, 0);
    /// <summary>
    /// Supplies one test case per locale to the theories that use MemberData.
    /// </summary>
    public static TheoryData<string> LocaleCodes => new(LocaleSamples.LocaleCodes);

    [Theory]
    [InlineData("en_US", "March 2, 2026 | 7:05 PM | $1,234.5 | 2M | 12K | 999")]
    [InlineData("de_DE", "2. März 2026 | 19:05 | 1.234,5 € | 2 Mio. | 12 Tsd. | 999")]
    [InlineData("es_ES", "2 de marzo de 2026 | 19:05 | 1.234,5 € | 2 M | 12 mil | 999")]
    [InlineData("ru_RU", "2 марта 2026 г. | 19:05 | 1 234,5 ₽ | 2 млн | 12 тыс. | 999")]
    [InlineData("ja_JP", "2026年3月2日 | 19:05 | 1,234.5円 | 250万 | 1万 | 999")]
    [InlineData("zh_TW", "2026年3月2日 | 下午7:05 | NT$1,234.5 | 250萬 | 1萬 | 999")]
    public void NumbersAndDatesAreFormattedForTheLanguage(string localeCode, string expected)
    {
        var formatter = CreateFormatter(localeCode);
        // The order matches the parts of the expected text. Short numbers depend on the language:
        // 12,345 is 12K in English, but 1万 in Japanese, which counts in units of 10,000, so that
        // 2,500,000 becomes 250万.
        string[] texts =
        [
            formatter.formatDate(Evening),
            formatter.formatTime(Evening),
            formatter.formatCurrency(1234.5, LocaleFormatter.CurrentLocale),
            formatter.formatNumber(2_500_000, "shortNumber"),
            formatter.formatNumber(12_345, "shortNumber"),
            formatter.formatNumber(999, "shortNumber"),
        ];

        // Languages separate groups, units or symbols with different kinds of spaces. They are
        // replaced by plain ones, so the expected texts stay readable and a mismatch is not
        // invisible.
        const char NoBreakSpace = '\u00A0';
        const char NarrowNoBreakSpace = '\u202F';
        Assert.Equal(expected, string.Join(" | ", texts).Replace(NoBreakSpace, ' ').Replace(NarrowNoBreakSpace, ' '));
    }

    /// <param name="flags">
    /// "-" means ago, and "+" from now. Letters select units, such as "w" for weeks. "." allows one decimal, "$" allows at most two units,
    /// and "#" selects a short wording.
    /// </param>
    [Theory]
    [InlineData("en_US", 90_061, "$", "1 day 1 hour")]
    [InlineData("en_US", 5_400, "h.", "1.5 hours")]
    [InlineData("en_US", 5_400, ".", "1 hour 30 minutes")]
    [InlineData("en_US", 90, "-y", "1 minute ago")]
    [InlineData("en_US", 0, "-", "0 seconds ago")]
    [InlineData("en_US", -5, "", "-5 seconds")]
    [InlineData("en_US", 1_209_600, "+w", "in 2 weeks")]
    [InlineData("en_US", 7_200, "-#", "2 hr ago")]
    [InlineData("de_DE", 172_800, "-", "vor 2 Tagen")]
    [InlineData("de_DE", 172_800, "", "2 Tage")]
    [InlineData("fr_FR", 0, "", "0 seconde")]
    [InlineData("ru_RU", 1_260, "+m", "через 21 минуту")]
    [InlineData("ru_RU", 1_320, "-m", "22 минуты назад")]
    [InlineData("ru_RU", 660, "m", "11 минут")]
    [InlineData("ja_JP", 90_000, "-", "1日1時間前")]
    [InlineData("ko_KR", 90_000, "+", "1일1시간 후")]
    public void DurationsAreFormattedForTheLanguage(string code, int seconds, string flags, string expected) =>
        Assert.Equal(expected, CreateFormatter(code).formatRelativeTime(seconds, flags));

    /// <summary>
    /// If a word form were missing, the text would contain a placeholder. In some languages, each of the counts needs a different form.
    /// </summary>
    [Theory]
    [MemberData(nameof(LocaleCodes))]
    public void EveryLanguageHasEveryFormOfARelativeTime(string localeCode)
    {
        // One second, minute, hour, day, week, month of 30 days and year of 365 days.
        int[] unitsInSeconds = [1, 60, 3600, 86_400, 604_800, 2_592_000, 31_536_000];
        // Chosen for their plural forms: in Russian, 1 and 21 are singular, 2 is few, and 5 is
        // plural, while French treats 0 as singular.
        int[] counts = [0, 1, 2, 5, 21];
        // Created once per locale, because creating it loads all texts and the loops below format
        // 5 × 7 × 7 × 5 = 1225 durations.
        var formatter = CreateFormatter(localeCode);

        // These flags select the direction or a shorter wording.
        foreach (var wording in new[] { "", "-", "+", "#", "%" })
        {
            // Each unit flag is combined with each unit, not just with its own, so very small and
            // very large counts occur too, such as five years in seconds.
            foreach (var unitFlag in "yMwdhms")
            {
                foreach (var unit in unitsInSeconds)
                {
                    Assert.All(
                        counts,
                        count => Assert.DoesNotContain('{', formatter.formatRelativeTime(count * unit, $"{wording}{unitFlag}")));
                }
            }
        }
    }

    /// <summary>A language whose formats cannot be loaded has only two samples: its name and an error message.</summary>
    [Theory]
    [MemberData(nameof(LocaleCodes))]
    public void EveryLanguageHasElevenSamples(string localeCode) => Assert.Equal(11, LocaleSamples.GetSamples(localeCode).Count);

    /// <summary>Numbers below 1000 are not shortened, even if they are rounded up to 1000.</summary>
    [Theory]
    [InlineData(1250, "1,3 Tsd.")]
    [InlineData(999.5, "1000")]
    public void ShortNumbersAreRounded(double number, string expected)
    {
        // 1250 is 1.25 thousand and becomes 1,3. 999.5 is below 1000 before rounding, so it gets
        // no unit, and the result 1000 has no group separator either.
        var formatter = CreateFormatter("de_DE");
        Assert.Equal(expected, formatter.FormatShortFormatNumber(number, LocaleFormatter.PackageName, LocaleFormatter.ShortNumber));
    }

    /// <summary>
    /// The result is the plain number of seconds, neither split into 1 hour, 2 minutes and 5
    /// seconds nor grouped as 3.725.
    /// </summary>
    [Fact]
    public void ADurationIsFormattedInSeconds() => Assert.Equal("3725", CreateFormatter("de_DE").formatDuration(3725));

    /// <summary>
    /// Only the formatter's own locale is accepted here. Even de_CH, which shares the language,
    /// leads to an exception and not to an amount in the wrong currency.
    /// </summary>
    [Fact]
    public void TheCurrencyOfAnotherLocaleIsNotSupported() =>
        Assert.Throws<NotImplementedException>(static () => CreateFormatter("de_DE").formatCurrency(1, "de_CH"));

    [Fact]
    public void AnInvalidDateFormatIsReported()
    {
        // A lone percent sign is not a valid .NET date format. The error has to name the date in
        // the round-trip format, which does not depend on the language.
        var error = Assert.Throws<FormatException>(static () => CreateFormatterWithDateFormat("%").formatDate(Evening));
        Assert.StartsWith("Error formatting 2026-03-02T19:05:00.0000000 in", error.Message);
    }

    /// <summary>
    /// .NET reads a format of one letter as a standard format, so "d" alone would give a whole date
    /// instead of the day 2. The second row shows that {m} is the month, 3, and not the minute, 5.
    /// </summary>
    [Theory]
    [InlineData("{d}", "2")]
    [InlineData("{m}", "3")]
    [InlineData("{d}/{m}", "2/3")]
    public void ADateFormatMayContainASinglePart(string dateFormat, string expected) =>
        Assert.Equal(expected, CreateFormatterWithDateFormat(dateFormat).formatDate(Evening));

    [Fact]
    public void ThePackageTranslatesOnlyWithAResourceLoader()
    {
        var builder = new Qdk.Builder(new QdkSettings("", ""));
        builder.Register<QdkDependencyContentLocalization>();
        // Without a factory for TranslatorSettings, the build still succeeds but yields a
        // translator that does nothing, and logs one message. The block disposes this instance
        // before the builder is changed and used again.
        using (var qdkWithoutLoader = builder.Build(validateDependencyUnions: true))
        {
            Assert.IsType<TranslatorNoOp>(qdkWithoutLoader.Get<TranslatorBase>());
            Assert.StartsWith("FindResource function was not provided", Assert.Single(TakeLoggedMessages()));
        }

        builder.SetFactory(static qdk => new TranslatorSettings.Builder(
            qdk.Get<LocalizationSettings>(), qdk.Get<LocaleSelectorBase>(), NexoQLocAssetLoader.FindResource).Build());
        using var qdk = builder.Build(validateDependencyUnions: true);
        // The texts have to be loaded before the formatter can be used. The comma in the result
        // comes from the default locale, en_US.
        Assert.True(qdk.Get<TranslatorBase>().ReloadStrings().IsSuccessful);
        Assert.Equal("1,000", qdk.Get<LocaleFormatter>().formatNumber(1000));
    }

    [Fact]
    public void AMissingResourceIsReportedWithItsPath()
    {
        // A missing asset is returned as an error result and not thrown, so callers have to check
        // it.
        var result = NexoQLocAssetLoader.FindResource("Localization/missing");
        Assert.Equal("Could not find Nexo asset at: Localization/missing", result.ErrorInfo!.Message);
    }

    private static LocaleFormatter CreateFormatter(string code) => CreateFormatter(code, NexoQLocAssetLoader.FindResource);

    /// <summary>Creates an English formatter that knows only the given date format and no other texts.</summary>
    private static LocaleFormatter CreateFormatterWithDateFormat(string dateFormat)
    {
        // The translator reads packages only as streams from a resource function, so the package
        // is serialized first and then served from memory.
        var package = LocalizationPackageTests.CreatePackage(LocaleFormatter.PackageName, ("date", dateFormat));
        var packageStream = new MemoryStream();
        new StringBinarySerializer().Serialize(package, locale: null, packageStream, ExportVariant.Basic);

        // The manifest lists the package files, of which there is only one.
        return CreateFormatter("en_US", path => new StreamResult(
            new MemoryStream(path.EndsWith("manifest", StringComparison.Ordinal) ? "texts"u8.ToArray() : packageStream.ToArray())));
    }

    private static LocaleFormatter CreateFormatter(string localeCode, Func<string, StreamResult> findResource)
    {
        // The translator and the formatter share this selector, so both work with the same locale.
        var selector = new LocaleSelector(new Locale(localeCode));
        var settings = new LocalizationSettings();
        var translator = new Translator(settings, new TranslatorSettings.Builder(settings, selector, findResource).Build());
        // Checked here so that texts that fail to load are reported at once, and not as a
        // confusing difference in a formatted text.
        Assert.True(translator.ReloadStrings().IsSuccessful);

        return new LocaleFormatter(translator, selector);
    }
}
