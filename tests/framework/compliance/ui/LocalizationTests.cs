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
    public void AllLanguagesHaveTheSameKeysPlaceholdersLinksAndEmptyTexts()
    {
        var english = Read("en");
        foreach (var language in LocalizationConfig.All)
        {
            var texts = Read(language.LanguageCode);
            Assert.Equal(english.Keys, texts.Keys);
            Assert.All(english, pair => Assert.Equal($"{pair.Key}: {Marks(pair.Value)}", $"{pair.Key}: {Marks(texts[pair.Key])}"));
        }
    }

    [Fact]
    public void EveryTextThatIsAskedForIsThereAndSaysWhatItMust()
    {
        foreach (var field in typeof(LocalizationKeys).GetFields())
        {
            var key = (string)field.GetValue(null)!;
            var isDated = LocalizationKeyConfig.TryGetArgumentInfo(key, out var info) && info.RequiredArgumentNames is ["AppName", _] or ["Hours", ..];
            var text = isDated ? Texts.GetDefault(key, 1, 5, 30) : Texts.GetDefault(key);
            Assert.DoesNotContain("{", text);
        }

        Assert.StartsWith("Quenza pays", Texts.GetDefault(LocalizationKeys.Consent_Body, "Somebody"));
        Assert.Contains(Service<IUserService>().GetUserId(), Texts.GetDefault(LocalizationKeys.AgeGate_HardAgeGate_DeleteAccountAndInfo));
        Assert.Equal("1h 5m 30s", Texts.GetDefault(LocalizationKeys.AgeGate_HardAgeGate_UpdateCounter, 1, 5, 30));
        Assert.Equal("Orchado Shutdown", Texts.GetBuilder(LocalizationKeys.Sunset_Phase1_Header).Get());
        Assert.Contains("May 1", Texts.GetBuilder(LocalizationKeys.Sunset_Phase2_Body).SetArgument("Phase2StartDate", "May 1").SetArgument("Rain", 1).Get());
        Assert.Equal("{CCPA_Data_Toggle_Text}", Texts.GetDefault("CCPA_Data_Toggle_Text"));
    }

    [Theory]
    [InlineData(LocalizationKeys.Sunset_Phase1_Body, "required following argument but it did not provided. Argument=Phase2StartDate")]
    [InlineData(
        LocalizationKeys.AgeGate_HardAgeGate_UpdateCounter,
        "requires following arguments but none of them are provided. Arguments=Hours, Minutes, Seconds")]
    public void ATextIsNotGivenOutWithGaps(string key, string expected) =>
        Assert.Equal($"'{key}' localization phrase {expected}", Assert.Throws<ArgumentException>(() => Texts.GetDefault(key)).Message);

    [Fact]
    public void WhoeverAsksForNothingIsToldSo()
    {
        Assert.Equal("key", Assert.Throws<ArgumentNullException>(() => Texts.GetDefault("")).ParamName);
        Assert.Equal("values", Assert.Throws<ArgumentNullException>(() => Texts.Extend(LocalizationNames.EN, [])).ParamName);
    }

    [Fact]
    public void TheLanguageOfTheDeviceIsFollowedAsFarAsItIsKnown()
    {
        Phone.Speak(LocalizationNames.JP);
        Assert.Equal((LocalizationNames.JP, true), (Texts.Current, Texts.IsCurrentNonLatinAlphabet));
        Phone.Speak(LocalizationNames.EN, isKnown: false);
        Assert.Equal(LocalizationNames.JP, Texts.Current);

        var fresh = New();
        fresh.Initialize(null);
        Assert.Equal(LocalizationNames.EN, fresh.Current);
    }

    [Fact]
    public void AGameCanSayTheLanguageItself()
    {
        var game = new Game { Wanted = "de" };
        var texts = New();
        texts.Initialize(game);
        Phone.Speak(LocalizationNames.FR);
        Assert.Equal(LocalizationNames.DE, texts.Current);

        game.Say("IT");
        Assert.Equal(LocalizationNames.IT, texts.Current);
        game.Wanted = null;
        var later = New();
        later.Initialize(game);
        Assert.Equal(LocalizationNames.IT, later.Current);

        game.Say("pt");
        Assert.Equal(LocalizationNames.EN, later.Current);
        var last = New();
        last.Initialize(game);
        Assert.Equal(LocalizationNames.EN, last.Current);
    }

    [Fact]
    public void TextsCanBeAddedButNotReplaced()
    {
        Texts.Extend(LocalizationNames.DE, [new("barn", "Scheune"), new(LocalizationKeys.Consent_Ok, "Jawohl")]);
        Assert.Equal("{barn}", Texts.GetDefault("barn"));
        Texts.Switch(LocalizationNames.DE);
        Assert.Equal(("Scheune", "Ok"), (Texts.GetDefault("barn"), Texts.GetDefault(LocalizationKeys.Consent_Ok)));
        Assert.Throws<InvalidOperationException>(() => Texts.Extend(LocalizationNames.DE, [new("hay", "Heu"), new("barn", "Stall")]));
        Assert.Equal("{hay}", Texts.GetDefault("hay"));
        Texts.Switch(LocalizationNames.EN);
        Texts.Switch(LocalizationNames.DE);
        Assert.Equal(("Heu", "Scheune"), (Texts.GetDefault("hay"), Texts.GetDefault("barn")));
    }

    private static Dictionary<string, string> Read(string language) =>
        JsonConvert.DeserializeObject<Dictionary<string, string>>(Resources.ReadText($"texts/compliance/{language}")!)!;

    /// <summary>What a translator must leave as it is, in any order.</summary>
    private static string Marks(string text) =>
        string.Join(" ", Mark().Matches(text).Select(static mark => mark.Value).Order(StringComparer.Ordinal)) + (text.Length == 0 ? "nothing" : "");

    private Localization New() => new(Services, Phone);

    [GeneratedRegex("<[^>]*>|{[^}]*}|\n")]
    private static partial Regex Mark();

    private sealed class Game : LocalizationNotifierAbstract
    {
        public string? Wanted { get; set; }

        public override LocalizationNames? GetName() => GetNameFromLanguageCode(Wanted);

        public void Say(string language) => InvokeChangeByLanguageCode(language);
    }
}
