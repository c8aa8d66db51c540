using Publisher.Tests.Kernel;
using Quenza.Content.QLocalization;
using Quenza.Core;
using Xunit;

namespace Publisher.Tests.Localization;

/// <summary>Tests the formatter with the text that ships with the program.</summary>
public class FormatterTests : PublisherTestBase
{
    private static readonly DateTime Evening = new(2026, 3, 2, 19, 5, 0);

    [Theory]
    [InlineData("en_US", "March 2, 2026 | 7:05 PM | $1,234.5 | 2M | 12K | 999")]
    [InlineData("de_DE", "2. März 2026 | 19:05 | 1.234,5 € | 2 Mio. | 12 Tsd. | 999")]
    [InlineData("es_ES", "2 de marzo de 2026 | 19:05 | 1.234,5 € | 2 M | 12 mil | 999")]
    [InlineData("ru_RU", "2 марта 2026 г. | 19:05 | 1 234,5 ₽ | 2 млн | 12 тыс. | 999")]
    [InlineData("ja_JP", "2026年3月2日 | 19:05 | 1,234.5円 | 250万 | 1万 | 999")]
    [InlineData("zh_TW", "2026年3月2日 | 下午7:05 | NT$1,234.5 | 250萬 | 1萬 | 999")]
    public void NumbersAndDatesAreFormattedForTheLanguage(string code, string expected)
    {
        var formatter = CreateFormatter(code);
        string[] texts =
        [
            formatter.formatDate(Evening), formatter.formatTime(Evening), formatter.formatCurrency(1234.5, LocaleFormatter.CurrentLocale),
            formatter.formatNumber(
                2_500_000, "shortNumber"), formatter.formatNumber(12_345, "shortNumber"), formatter.formatNumber(999, "shortNumber"),
        ];

        Assert.Equal(expected, string.Join(" | ", texts).Replace('\u00A0', ' ').Replace('\u202F', ' '));
    }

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

    [Fact]
    public void EveryLanguageHasEveryForm()
    {
        foreach (var code in LocaleSamples.LocaleCodes)
        {
            var formatter = CreateFormatter(code);
            foreach (var flags in from wording in new[] { "", "-", "+", "#", "%" } from unit in "yMwdhms" select wording + unit)
            {
                Assert.All([0, 1, 2, 5, 21], count => Assert.DoesNotContain('{', formatter.formatRelativeTime(count * 31_536_000, flags)));
                Assert.All(
                    [60, 3600, 86_400, 604_800, 2_592_000],
                    unit => Assert.DoesNotContain('{', formatter.formatRelativeTime(2 * unit, flags)));
            }

            Assert.Equal(11, LocaleSamples.GetSamples(code).Count);
        }
    }

    [Fact]
    public void ShortNumbersUseTheDecimalsOfTheirTable()
    {
        var formatter = CreateFormatter("de_DE");

        Assert.Equal("1,3 Tsd.", formatter.FormatShortFormatNumber(1250, LocaleFormatter.PackageName, LocaleFormatter.ShortNumber));
        Assert.Equal("1000", formatter.FormatShortFormatNumber(999.5, LocaleFormatter.PackageName, LocaleFormatter.ShortNumber));
        Assert.Equal("3725", formatter.formatDuration(3725));
        Assert.Throws<NotImplementedException>(() => formatter.formatCurrency(1, "de_CH"));
        Assert.StartsWith(
            "Error formatting 2026-03-02T19:05:00.0000000 in",
            Assert.Throws<FormatException>(() => CreateFormatterWithDateFormat("%").formatDate(Evening)).Message);
    }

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
        Assert.IsType<TranslatorNoOp>(builder.Build(validateDependencyUnions: true).Get<TranslatorBase>());
        Assert.StartsWith("FindResource function was not provided", Assert.Single(TakeLoggedMessages()));

        builder.SetFactory(static qdk => new TranslatorSettings.Builder(
            qdk.Get<LocalizationSettings>(), qdk.Get<LocaleSelectorBase>(), NexoQLocAssetLoader.FindResource).Build());
        var qdk = builder.Build(validateDependencyUnions: true);
        Assert.True(qdk.Get<TranslatorBase>().ReloadStrings().IsSuccessful);
        Assert.Equal("1,000", qdk.Get<LocaleFormatter>().formatNumber(1000));
        Assert.Equal(
            "Could not find Nexo asset at: Localization/missing",
            NexoQLocAssetLoader.FindResource("Localization/missing").ErrorInfo!.Message);
    }

    private static LocaleFormatter CreateFormatter(string code) => CreateFormatter(code, NexoQLocAssetLoader.FindResource);

    /// <summary>Creates a formatter whose only text is a date format.</summary>
    private static LocaleFormatter CreateFormatterWithDateFormat(string dateFormat) => CreateFormatter("en_US", path =>
    {
        var stream = new MemoryStream();
        new StringBinarySerializer().Serialize(
            LocalizationPackageTests.CreatePackage(LocaleFormatter.PackageName, ("date", dateFormat)), null, stream, ExportVariant.Basic);
        return new StreamResult(
            new MemoryStream(path.EndsWith("manifest", StringComparison.Ordinal) ? "texts"u8.ToArray() : stream.ToArray()));
    });

    private static LocaleFormatter CreateFormatter(string code, Func<string, StreamResult> findResource)
    {
        var selector = new LocaleSelector(new Locale(code));
        var settings = new LocalizationSettings();
        var translator = new Translator(settings, new TranslatorSettings.Builder(settings, selector, findResource).Build());
        Assert.True(translator.ReloadStrings().IsSuccessful);

        return new LocaleFormatter(translator, selector);
    }
}
