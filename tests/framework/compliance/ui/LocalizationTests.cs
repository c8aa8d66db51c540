using System.Text.RegularExpressions;
using Newtonsoft.Json;
using Nexo;
using Vrelworks.Framework.Services.Compliance.UI;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests.Compliance.UI;

public sealed partial class LocalizationTests : DialogTest
{
    [Fact]
    public void AllLanguagesHaveTheSameKeysAndPlaceholders()
    {
        var english = ReadTexts("en");
        foreach (var language in LocalizationConfig.All)
        {
            var texts = ReadTexts(language.LanguageCode);
            Assert.Equal(english.Keys, texts.Keys);
            Assert.All(english, pair => Assert.Equal($"{pair.Key}: {GetMarkup(pair.Value)}", $"{pair.Key}: {GetMarkup(texts[pair.Key])}"));
        }
    }

    [Fact]
    public void EveryTextExistsAndIsComplete()
    {
        foreach (var field in typeof(LocalizationKeys).GetFields())
        {
            var key = (string)field.GetValue(null)!;
            var needsArguments = LocalizationKeyConfig.TryGetArgumentInfo(key, out var info)
                && info.RequiredArgumentNames is ["AppName", _] or ["Hours", ..];
            var text = needsArguments ? Texts.GetDefault(key, 1, 5, 30) : Texts.GetDefault(key);
            Assert.DoesNotContain("{", text);
        }

        Assert.StartsWith("Quenza pays", Texts.GetDefault(LocalizationKeys.Consent_Body, "Somebody"));
        Assert.Contains(
            GetService<IUserService>().GetUserId(), Texts.GetDefault(LocalizationKeys.AgeGate_HardAgeGate_DeleteAccountAndInfo));
        Assert.Equal("1h 5m 30s", Texts.GetDefault(LocalizationKeys.AgeGate_HardAgeGate_UpdateCounter, 1, 5, 30));
        Assert.Equal("Orchado Shutdown", Texts.GetBuilder(LocalizationKeys.Sunset_Phase1_Header).Get());
        Assert.Contains(
            "May 1",
            Texts.GetBuilder(LocalizationKeys.Sunset_Phase2_Body).SetArgument("Phase2StartDate", "May 1").SetArgument("Rain", 1).Get());
        Assert.Equal("{CCPA_Data_Toggle_Text}", Texts.GetDefault("CCPA_Data_Toggle_Text"));
    }

    [Theory]
    [InlineData(LocalizationKeys.Sunset_Phase1_Body, "required following argument but it did not provided. Argument=Phase2StartDate")]
    [InlineData(
        LocalizationKeys.AgeGate_HardAgeGate_UpdateCounter,
        "requires following arguments but none of them are provided. Arguments=Hours, Minutes, Seconds")]
    public void MissingArgumentsAreReported(string key, string expected) =>
        Assert.Equal($"'{key}' localization phrase {expected}", Assert.Throws<ArgumentException>(() => Texts.GetDefault(key)).Message);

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
        Platform.SetLanguage(LocalizationNames.EN, isKnown: false);
        Assert.Equal(LocalizationNames.JP, Texts.Current);

        var fresh = CreateLocalization();
        fresh.Initialize(null);
        Assert.Equal(LocalizationNames.EN, fresh.Current);
    }

    [Fact]
    public void AGameCanChooseTheLanguage()
    {
        var game = new GameLanguageNotifier { LanguageCode = "de" };
        var texts = CreateLocalization();
        texts.Initialize(game);
        Platform.SetLanguage(LocalizationNames.FR);
        Assert.Equal(LocalizationNames.DE, texts.Current);

        game.ChangeLanguage("IT");
        Assert.Equal(LocalizationNames.IT, texts.Current);
        game.LanguageCode = null;
        var later = CreateLocalization();
        later.Initialize(game);
        Assert.Equal(LocalizationNames.IT, later.Current);

        game.ChangeLanguage("pt");
        Assert.Equal(LocalizationNames.EN, later.Current);
        var last = CreateLocalization();
        last.Initialize(game);
        Assert.Equal(LocalizationNames.EN, last.Current);
    }

    [Fact]
    public void TextsCanBeAddedButNotReplaced()
    {
        Texts.Extend(LocalizationNames.DE, [new("barn", "Scheune"), new(LocalizationKeys.Consent_Ok, "Jawohl")]);
        Assert.Equal("{barn}", Texts.GetDefault("barn"));
        Texts.Switch(LocalizationNames.DE);
        Assert.Equal("Scheune", Texts.GetDefault("barn"));
        Assert.Equal("Ok", Texts.GetDefault(LocalizationKeys.Consent_Ok));
        Assert.Throws<InvalidOperationException>(() => Texts.Extend(LocalizationNames.DE, [new("hay", "Heu"), new("barn", "Stall")]));
        Assert.Equal("{hay}", Texts.GetDefault("hay"));
        Texts.Switch(LocalizationNames.EN);
        Texts.Switch(LocalizationNames.DE);
        Assert.Equal("Heu", Texts.GetDefault("hay"));
        Assert.Equal("Scheune", Texts.GetDefault("barn"));
    }

    private static Dictionary<string, string> ReadTexts(string language) =>
        JsonConvert.DeserializeObject<Dictionary<string, string>>(Resources.ReadText($"texts/compliance/{language}")!)!;

    /// <summary>Returns the tags, placeholders and line breaks of a text. Translations must contain the same ones, in any order.</summary>
    private static string GetMarkup(string text) =>
        string.Join(" ", MarkupPattern().Matches(text).Select(static mark => mark.Value).Order(StringComparer.Ordinal)) + (
            text.Length == 0 ? "nothing" : "");

    private Localization CreateLocalization() => new(ServiceProvider, Platform);

    [GeneratedRegex("<[^>]*>|{[^}]*}|\n")]
    private static partial Regex MarkupPattern();

    private sealed class GameLanguageNotifier : LocalizationNotifierAbstract
    {
        public string? LanguageCode { get; set; }

        public override LocalizationNames? GetName() => GetNameFromLanguageCode(LanguageCode);

        public void ChangeLanguage(string language) => InvokeChangeByLanguageCode(language);
    }
}
