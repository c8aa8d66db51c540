/*
 * Runs a Translator against localization packages held in memory. The constructor gives the
 * translator OpenResource as its way to open files, and OpenResource answers from the manifest
 * text and from _packages. A test builds a LocPackage, sets variations or placeholder forms on it,
 * and passes it to LoadTexts, which reloads the locale. The translator sees only serialized bytes,
 * so a change to a package counts only after the next reload. Several tests end by checking
 * LoggedMessages, because a failed translation returns the key and logs an error instead of
 * throwing.
 */
using Publisher.Tests.Kernel;
using Quenza.Content.QLocalization;
using Xunit;

namespace Publisher.Tests.Localization;

public class TranslatorTests : PublisherTestBase
{
    /// <summary>
    /// Keyed by the full path that the translator requests, such as "Localization/a/en_US". A path
    /// without an entry is reported as LoadError.NotFound.
    /// </summary>
    private readonly Dictionary<string, LocPackage> _packages = [];
    /// <summary>
    /// Records package requests in order, including those that fail, but not requests for the
    /// manifest.
    /// </summary>
    private readonly List<string> _openedFiles = [];
    private readonly LocaleSelector _selector = new();
    /// <summary>
    /// The translator and its builder share this instance, so a test can change a setting after
    /// construction and see the effect in the next call.
    /// </summary>
    private readonly LocalizationSettings _settings = new();
    private readonly Translator _translator;

    public TranslatorTests()
    {
        // Only the additional locales are registered here. The tests use en_US as the current
        // locale without selecting it.
        _selector.RegisterLocale(new Locale("de_DE"));
        _selector.RegisterLocale(new Locale("fr_FR"));
        // OpenResource is passed as a delegate and runs only when something is opened, so tests
        // can fill _packages after the translator exists.
        _translator = new Translator(_settings, new TranslatorSettings.Builder(_settings, _selector, OpenResource).Build());
    }

    /// <summary>At the start of a text, a value of several characters is capitalised. Placeholders without a value are kept.</summary>
    [Theory]
    [InlineData("{0} apples", "Ten apples", "ten")]
    [InlineData("{0} apples", "x apples", "x")]
    [InlineData("Score: { 1 }", "Score: b", "a", "b")]
    [InlineData("{2} { x } {0", "{2} {x} 0", "a", "b")]
    [InlineData("{0}}", "Qq}", "qq")]
    [InlineData("no places", "no places", "a")]
    public void PlaceholdersAreReplaced(string text, string expected, params string[] values)
    {
        // The odd cases follow from the expected texts: spaces inside braces are ignored, {2}
        // stays because two values end at index 1, and the unclosed "{0" loses its brace without
        // being replaced.
        LoadTexts("en_US", LocalizationPackageTests.CreatePackage("ui", ("key", text)));

        // The spread copies the strings into a new collection, so nothing the translator writes to
        // its arguments reaches the test's own array.
        Assert.Equal(expected, _translator.T("ui", "key", [.. values]));
    }

    [Fact]
    public void ArticlesContractWithThePrecedingWord()
    {
        LoadTexts("fr_FR", LocalizationPackageTests.CreatePackage("ui", ("price", "Le prix de {0}")));

        // The locale is passed explicitly while en_US remains current, so the contraction of "de"
        // and "le" to "du" must follow the locale of the request.
        Assert.Equal("Le prix du pommier", _translator.T(_selector.GetLocale("fr_FR")!, "ui", "price", "le pommier"));
    }

    /// <summary>The second placeholder requires a possessive, such as "Annas".</summary>
    [Fact]
    public void WordsTakeTheFormThatThePlaceholderRequires()
    {
        var texts = LocalizationPackageTests.CreatePackage("farm", ("cow", "Kuh"), ("feed", "Füttere {0} von {1}"));
        // The indefinite form comes first but is never expected, which shows that the forms decide
        // and not the order of the entries.
        AddVariations(
            texts,
            "cow",
            ("indefinite,dative,singular", "einer Kuh"),
            ("definite,dative,singular", "der Kuh"),
            ("definite,dative,plural", "den Kühen"));
        // The forms are listed by placeholder index: {0} demands a definite dative and {1} a
        // possessive. Neither fixes the number, which has to come from the token.
        SetPlaceholderForms(texts, "feed", "definite,dative", "possessive");
        LoadTexts("de_DE", texts);
        _selector.ChangeLocale("de_DE");

        var cow = _translator.TK("farm", "cow");
        // The count of 5 selects the plural "den Kühen", whereas the token without a count yields
        // the singular "der Kuh".
        var fiveCows = _translator.TK("farm", "cow", 5);
        Assert.Equal("Füttere der Kuh von Annas", _translator.T("farm", "feed", cow, _translator.TN("Anna", Gender.Feminine)));
        // A name that already ends in "s" receives only an apostrophe, and a gender of null is
        // accepted.
        Assert.Equal("Füttere den Kühen von Klaus'", _translator.T("farm", "feed", fiveCows, _translator.TN("Klaus", gender: null)));
        Assert.Empty(LoggedMessages);
    }

    /// <summary>The text of the second placeholder is silent: it is not displayed, but its gender selects the variation.</summary>
    [Fact]
    public void ASilentPlaceholderDeterminesTheGender()
    {
        var texts = LocalizationPackageTests.CreatePackage("farm", ("gone", "{0} ging {1}"));
        SetPlaceholderForms(texts, "gone", "", "silent");
        // With two placeholders, the parsed form applies to {1} and {0} gets default attributes.
        // The variations have no space before {1}, since the silent value leaves nothing behind.
        AddVariations(
            texts, "gone", placeholderCount: 2, ("fem", "{0} ging{1}, sie hatte Hunger"), ("masc", "{0} ging{1}, er hatte Hunger"));
        LoadTexts("de_DE", texts);
        _selector.ChangeLocale("de_DE");

        // Declared as object?[] so that this very array is passed on; a copy would hide the write
        // that is checked below.
        object?[] values = ["Anna", _translator.TN("Anna", Gender.Feminine)];
        Assert.Equal("Anna ging, sie hatte Hunger", _translator.T("farm", "gone", values));

        // The translator removes silent values from the caller's array.
        Assert.Null(values[1]);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void APossessiveTokenCanBeUsedTwice()
    {
        var texts = LocalizationPackageTests.CreatePackage("ui", ("farm", "{0} farm"));
        SetPlaceholderForms(texts, "farm", "possessive");
        LoadTexts("en_US", texts);
        // Both calls receive the same token, so translating must not leave the possessive ending
        // in it.
        var name = _translator.TN("Ann", Gender.Feminine);

        Assert.Equal("Ann's farm", _translator.T("ui", "farm", name));
        Assert.Equal("Ann's farm", _translator.T("ui", "farm", name));
    }

    [Fact]
    public void PlaceholdersCanHaveNames()
    {
        var texts = LocalizationPackageTests.CreatePackage("ui", ("trade", "{0} for {1}"));
        // Maps each name to a placeholder index: "gold" fills {1} and "item" fills {0}.
        texts.Bundles["ui"].Strings["trade"].NamedParameters = new() { ["gold"] = 1, ["item"] = 0 };
        LoadTexts("en_US", texts);

        Assert.Equal("{item} for {gold}", _translator.GetOriginalString("ui", "trade"));
        // Names and values alternate in any order. "eggs" lands in {0} at the start of the text
        // and is capitalised, and the name without a placeholder is ignored without an error.
        Assert.Equal("Eggs for 5", _translator.TNamed2("ui", "trade", "gold", 5, "item", "eggs", "unused name", "red"));
        Assert.Empty(LoggedMessages);

        // The last name has no value.
        Assert.Equal("trade", _translator.TNamed2("ui", "trade", "gold"));
        Assert.Equal(["Error translating ui/trade for en_US."], LoggedMessages);
    }

    [Fact]
    public void ANameWithoutAPlaceholderIsLogged()
    {
        var texts = LocalizationPackageTests.CreatePackage("ui", ("broken", "{0}"));
        // The text has only {0}, so index 7 points to no placeholder. The call then returns the
        // key and logs an error.
        texts.Bundles["ui"].Strings["broken"].NamedParameters = new() { ["gold"] = 7 };
        LoadTexts("en_US", texts);
        Assert.Equal("broken", _translator.TNamed2("ui", "broken", "gold", 5));
        Assert.Equal(["Error translating ui/broken for en_US."], LoggedMessages);
    }

    [Fact]
    public void EveryRequestIsLoggedUntilTheTextsHaveBeenLoaded()
    {
        // Before loading, the bare key is returned and an error is logged. Once texts are loaded,
        // a missing key appears in brackets instead and is not logged.
        Assert.Equal("title", _translator.T("ui", "title"));
        Assert.Equal("", _translator.TK("ui", "title")!.ToString());
        Assert.False(_translator.Exists("ui", "title"));
        Assert.Equal(
            ["Error translating ui/title for en_US.", "Error creating token for ui/title.", "Error checking if ui/title exists."],
            LoggedMessages);
    }

    [Fact]
    public void AMissingTextIsReplacedByItsKeyOrNull()
    {
        LoadTexts("en_US", LocalizationPackageTests.CreatePackage("ui", ("title", "Title")));
        Assert.Equal("Title", _translator.T("ui", "title"));
        Assert.Equal("[name]", _translator.T("ui", "name"));

        // Switches the replacement for missing texts from the bracketed key to null.
        _settings.MissingStringsReturnToken = false;
        Assert.Null(_translator.T("ui", "name"));
        Assert.Null(_translator.GetOriginalString("ui", "name"));
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void BundlesCanBeLoadedTogetherOrSeparately()
    {
        _packages["Localization/a/en_US"] = LocalizationPackageTests.CreatePackage("a", ("k", "a"));
        _packages["Localization/b/en_US"] = LocalizationPackageTests.CreatePackage("b", ("k", "b"));
        Assert.True(_translator.ReloadStrings().IsSuccessful);
        Assert.Equal(["Localization/a/en_US", "Localization/b/en_US"], _openedFiles);

        // Cleared so that the next check sees only the files opened by the partial reload.
        _openedFiles.Clear();
        _packages["Localization/b/en_US"] = LocalizationPackageTests.CreatePackage("b", ("k", "new"));
        // Only bundle "b" is opened again. Bundle "a" must keep its earlier text, and the null
        // locale stands for the current one.
        Assert.True(_translator.ReloadStrings(locale: null, "b").IsSuccessful);
        Assert.Equal(["Localization/b/en_US"], _openedFiles);
        Assert.Equal("a", _translator.T("a", "k"));
        Assert.Equal("new", _translator.T("b", "k"));

        _translator.UnloadStrings(locale: null, "a");
        Assert.False(_translator.Exists("a"));
        Assert.True(_translator.Exists("b"));
    }

    /// <summary>
    /// The locale is registered but _packages is empty, so the NotFound from OpenResource must come
    /// through as the error of the reload.
    /// </summary>
    [Fact]
    public void ALocaleWithoutFilesCannotBeLoaded() =>
        Assert.Equal(LoadError.NotFound, _translator.ReloadStrings(_selector.GetLocale("de_DE")).ErrorValue);

    /// <summary>Without loaded texts, the translator does not know where words end and returns the whole text.</summary>
    /// <param name="range">The maximum distance between the limit and the end of a word.</param>
    [Theory]
    [InlineData("en_US", "Hello wonderful world", 9, 4, "Hello ...")]
    [InlineData("en_US", "Hello wonderful world", 12, 2, "Hello wonder...")]
    [InlineData("en_US", "Hello wonderful world", 20, 1, "Hello wonderful world")]
    [InlineData("en_US", "Hello wonderful world", 1, 8, "Hello ...")]
    [InlineData("en_US", "Hello wonderful world", -5, -5, "...")]
    [InlineData("en_US", "Good👩‍🌾morning", 6, 0, "Good...")]
    [InlineData("en_US", "Hello", 4, 0, "Hell...")]
    [InlineData("zh_CN", "你好\u200B世界朋友们", 3, 2, "你好...")]
    public void LongTextsAreTruncatedAfterAWord(string localeCode, string text, int limit, int range, string expected)
    {
        _selector.RegisterLocale(new Locale(localeCode));
        _selector.ChangeLocale(localeCode);
        Assert.Equal(text, _translator.Truncate(text, limit, range));

        LoadTexts(localeCode, LocalizationPackageTests.CreatePackage("ui", ("k", "k")));
        // In the first case, limit 9 lies inside "wonderful"; the break at 6 is 3 away, within the
        // range of 4, so "Hello " remains. With limit 12 and range 2, the breaks at 6 and 15 are
        // too far away and the text is cut at 12. The emoji occupies indexes 4 to 8, so limit 6
        // moves back to 4 rather than splitting it. A zero-width space marks a word end in the
        // Chinese text.
        Assert.Equal(expected, _translator.Truncate(text, limit, range));
    }

    [Fact]
    public void TextsCanBeStoredInACustomLocalizer()
    {
        var localizers = new List<ILocalizer>();
        _packages["Localization/a/en_US"] = LocalizationPackageTests.CreatePackage("ui", ("k", "text"));
        // Both paths can share one package, because OpenResource serializes it anew for each
        // request.
        _packages["Localization/b/en_US"] = _packages["Localization/a/en_US"];
        var settings = new TranslatorSettings.Builder(OpenResource, CreateLocalizer, _selector).Build();
        // Building again from finished settings checks that the file opener, the localizer factory
        // and the selector are carried over.
        var translator = new Translator(_settings, new TranslatorSettings.Builder(settings).Build());

        Assert.True(translator.ReloadStrings().IsSuccessful);

        // Each of the two files has its own localizer.
        Assert.Equal(2, localizers.Count);
        Assert.Equal("text", translator.T("ui", "k"));

        ILocalizer CreateLocalizer(Locale locale)
        {
            var localizer = new FastLocalizer(new InMemoryStringLookup(new StringBinarySerializer()), locale, _settings);
            localizers.Add(localizer);
            return localizer;
        }
    }

    /// <summary>Adds variations of a text, each for certain grammatical forms of the value in the last placeholder.</summary>
    private static void AddVariations(
        LocPackage texts, string key, int placeholderCount, params (string Forms, string Text)[] variations) =>
        texts.Bundles.First().Value.Strings[key].Variations = [.. variations.Select(variation => new LocVariationEntry(
            [.. Enumerable.Repeat(default(LocStringAttributes), placeholderCount - 1), GrammarRuleTests.ParseForms(variation.Forms)],
            texts.AddStringData(variation.Text)))];

    /// <summary>
    /// Shorthand for texts with a single placeholder, or for words such as "cow" that are selected
    /// by their own forms.
    /// </summary>
    private static void AddVariations(LocPackage texts, string key, params (string Forms, string Text)[] variations) =>
        AddVariations(texts, key, 1, variations);

    /// <summary>
    /// The form at position i belongs to placeholder i. Only the first bundle of the package is
    /// changed.
    /// </summary>
    private static void SetPlaceholderForms(LocPackage texts, string key, params string[] forms) =>
        texts.Bundles.First().Value.Strings[key].ReplacementAttributes = [.. forms.Select(GrammarRuleTests.ParseForms)];

    /// <summary>
    /// Fills both folders named in the manifest, the second with a package without texts, so that
    /// each has a file for the locale. The code must belong to a registered locale. A failed reload
    /// ends the test here instead of causing a confusing mismatch later.
    /// </summary>
    private void LoadTexts(string code, LocPackage texts)
    {
        _packages[$"Localization/a/{code}"] = texts;
        _packages[$"Localization/b/{code}"] = LocalizationPackageTests.CreatePackage("other");
        Assert.True(_translator.ReloadStrings(_selector.GetLocale(code)).IsSuccessful);
    }

    /// <summary>Returns the manifest or a package, as the game's resource loader does.</summary>
    private StreamResult OpenResource(string path)
    {
        if (path == _settings.ManifestFile)
        {
            // The blank line between the folders must not lead to a request of its own.
            return new StreamResult(new MemoryStream("Localization/a\n\nLocalization/b\n"u8.ToArray()));
        }

        // Recorded before the lookup, so that requests for missing packages are listed too.
        _openedFiles.Add(path);
        if (!_packages.TryGetValue(path, out var package))
        {
            return new StreamResult(LoadError.NotFound, path);
        }

        var stream = new MemoryStream();
        new StringBinarySerializer().Serialize(package, locale: null, stream, ExportVariant.Basic);
        // Writing leaves the position at the end, where a reader would find no data.
        stream.Position = 0;
        return new StreamResult(stream);
    }
}
