using System.Text.RegularExpressions;
using Newtonsoft.Json;
using Nexo;
using Vrelworks.Framework.Services.Compliance.UI;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests.Compliance.UI;

/// <summary>Tests the texts of the compliance dialogs in all languages.</summary>
public sealed partial class LocalizationTests : DialogTest
{
    [Fact]
    public void AllLanguagesHaveTheSameKeysAndMarkup()
    {
        var englishTexts = ReadTexts("en");
        foreach (var language in LocalizationConfig.All)
        {
            var translatedTexts = ReadTexts(language.LanguageCode);
            Assert.Equal(englishTexts.Keys, translatedTexts.Keys);
            foreach (var (key, englishText) in englishTexts)
            {
                // The assertion contains the key, so that its message names the wrong translation.
                Assert.Equal((key, GetMarkup(englishText)), (key, GetMarkup(translatedTexts[key])));
            }
        }
    }

    [Fact]
    public void EveryTextExistsAndIsComplete()
    {
        foreach (var field in typeof(LocalizationKeys).GetFields())
        {
            // Some texts need the name of the game, or hours, minutes and seconds. Additional arguments are ignored.
            var key = (string)field.GetValue(null)!;
            var needsArguments = LocalizationKeyConfig.TryGetArgumentInfo(key, out var info)
                && info.RequiredArgumentNames is ["AppName", _] or ["Hours", ..];
            var text = needsArguments ? Texts.GetDefault(key, 1, 5, 30) : Texts.GetDefault(key);

            // A missing text is shown as its key in braces, and a placeholder without an argument remains in the text.
            Assert.DoesNotContain("{", text, StringComparison.Ordinal);
        }
    }

    [Fact]
    public void ArgumentsAreInsertedIntoTexts()
    {
        Assert.StartsWith("Quenza pays", Texts.GetDefault(LocalizationKeys.Consent_Body, "Somebody"), StringComparison.Ordinal);
        Assert.Equal("1h 5m 30s", Texts.GetDefault(LocalizationKeys.AgeGate_HardAgeGate_UpdateCounter, 1, 5, 30));
        var shutdownText = Texts.GetBuilder(LocalizationKeys.Sunset_Phase2_Body)
            .SetArgument("Phase2StartDate", "May 1")
            .SetArgument("UnknownArgument", 1)
            .Get();
        Assert.Contains("May 1", shutdownText, StringComparison.Ordinal);
    }

    [Fact]
    public void TheNamesOfTheGameAndThePlayerAreInsertedAutomatically()
    {
        Assert.Equal("Orchado Shutdown", Texts.GetBuilder(LocalizationKeys.Sunset_Phase1_Header).Get());
        var accountText = Texts.GetDefault(LocalizationKeys.AgeGate_HardAgeGate_DeleteAccountAndInfo);
        Assert.Contains(GetService<IUserService>().GetUserId(), accountText, StringComparison.Ordinal);
    }

    [Fact]
    public void AnUnknownKeyIsShownInBraces() => Assert.Equal("{CCPA_Data_Toggle_Text}", Texts.GetDefault("CCPA_Data_Toggle_Text"));

    [Theory]
    [InlineData(LocalizationKeys.Sunset_Phase1_Body, "required following argument but it did not provided. Argument=Phase2StartDate")]
    [InlineData(
        LocalizationKeys.AgeGate_HardAgeGate_UpdateCounter,
        "requires following arguments but none of them are provided. Arguments=Hours, Minutes, Seconds")]
    public void MissingArgumentsAreReported(string key, string expectedProblem)
    {
        var exception = Assert.Throws<ArgumentException>(() => Texts.GetDefault(key));
        Assert.Equal($"'{key}' localization phrase {expectedProblem}", exception.Message);
    }

    [Fact]
    public void EmptyArgumentsAreRefused()
    {
        Assert.Equal("key", Assert.Throws<ArgumentNullException>(() => Texts.GetDefault("")).ParamName);
        Assert.Equal("values", Assert.Throws<ArgumentNullException>(() => Texts.Extend(LocalizationNames.EN, [])).ParamName);
    }

    [Fact]
    public void TheDeviceLanguageIsUsedIfItIsSupported()
    {
        Platform.SetLanguage(LocalizationNames.JP);
        Assert.Equal(LocalizationNames.JP, Texts.Current);
        Assert.True(Texts.IsCurrentNonLatinAlphabet);

        // An unsupported language does not change the current one, but the next start uses English.
        Platform.SetLanguage(LocalizationNames.EN, isKnown: false);
        Assert.Equal(LocalizationNames.JP, Texts.Current);
        Assert.Equal(LocalizationNames.EN, CreateLocalization(gameLanguage: null).Current);
    }

    [Fact]
    public void AGameCanChooseTheLanguage()
    {
        var gameLanguage = new GameLanguageNotifier { LanguageCode = "de" };
        var texts = CreateLocalization(gameLanguage);

        // The game's choice takes precedence over the language of the device.
        Platform.SetLanguage(LocalizationNames.FR);
        Assert.Equal(LocalizationNames.DE, texts.Current);

        // The last choice is stored for the next start.
        gameLanguage.ChangeLanguage("IT");
        Assert.Equal(LocalizationNames.IT, texts.Current);
        gameLanguage.LanguageCode = null;
        var textsAfterRestart = CreateLocalization(gameLanguage);
        Assert.Equal(LocalizationNames.IT, textsAfterRestart.Current);

        // Portuguese is not supported, so English replaces it.
        gameLanguage.ChangeLanguage("pt");
        Assert.Equal(LocalizationNames.EN, textsAfterRestart.Current);
        Assert.Equal(LocalizationNames.EN, CreateLocalization(gameLanguage).Current);
    }

    [Fact]
    public void TextsCanBeAddedButNotReplaced()
    {
        Texts.Extend(LocalizationNames.DE, [new("barn", "Scheune"), new(LocalizationKeys.Consent_Ok, "Jawohl")]);

        // A missing text is replaced by its key in braces.
        Assert.Equal("{barn}", Texts.GetDefault("barn"));
        Texts.Switch(LocalizationNames.DE);
        Assert.Equal("Scheune", Texts.GetDefault("barn"));
        Assert.Equal("Ok", Texts.GetDefault(LocalizationKeys.Consent_Ok));
    }

    [Fact]
    public void ATextThatWasAddedTwiceIsRejected()
    {
        Texts.Switch(LocalizationNames.DE);
        Texts.Extend(LocalizationNames.DE, [new("barn", "Scheune")]);
        Assert.Throws<InvalidOperationException>(() => Texts.Extend(LocalizationNames.DE, [new("hay", "Heu"), new("barn", "Stall")]));

        // The call adds no text yet. A missing text is shown as its key in braces.
        Assert.Equal("{hay}", Texts.GetDefault("hay"));

        // The other texts are available after the next change of language.
        Texts.Switch(LocalizationNames.EN);
        Texts.Switch(LocalizationNames.DE);
        Assert.Equal("Heu", Texts.GetDefault("hay"));
        Assert.Equal("Scheune", Texts.GetDefault("barn"));
    }

    private static Dictionary<string, string> ReadTexts(string language) =>
        JsonConvert.DeserializeObject<Dictionary<string, string>>(Resources.ReadText($"texts/compliance/{language}")!)!;

    /// <summary>Returns the tags, placeholders and line breaks of a text. Translations must contain the same ones, in any order.</summary>
    private static string GetMarkup(string text)
    {
        // An empty text must not be translated, and other texts must not have an empty translation.
        var emptyMark = text.Length == 0 ? "empty" : "";
        var marks = MarkupPattern().Matches(text).Select(static mark => mark.Value);
        return string.Join(" ", marks.Order(StringComparer.Ordinal)) + emptyMark;
    }

    /// <param name="gameLanguage">Chooses the language, or null to use the language of the device.</param>
    private Localization CreateLocalization(GameLanguageNotifier? gameLanguage)
    {
        var localization = new Localization(ServiceProvider, Platform);
        localization.Initialize(gameLanguage);
        return localization;
    }

    [GeneratedRegex("<[^>]*>|{[^}]*}|\n")]
    private static partial Regex MarkupPattern();

    private sealed class GameLanguageNotifier : LocalizationNotifierAbstract
    {
        public string? LanguageCode { get; set; }

        public override LocalizationNames? GetName() => GetNameFromLanguageCode(LanguageCode);

        public void ChangeLanguage(string language) => InvokeChangeByLanguageCode(language);
    }
}
