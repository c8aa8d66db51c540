/*
 * Checks the grammar rules of the languages: plural forms, contractions of prepositions and
 * articles, possessive names, and the matching of word forms. The rules are reached through the
 * Pluralizer, Conjugator and Substituter of a Locale, or directly through Conjugators. Word forms
 * are held in LocStringAttributes, where null means that a category is not specified. ParseForms
 * builds such values from names, so the test data stays readable.
 */
using System.Globalization;
using Publisher.Tests.Kernel;
using Quenza.Content.QLocalization;
using Xunit;

namespace Publisher.Tests.Localization;

public class GrammarRuleTests : PublisherTestBase
{
    /// <summary>Each parameter lists the numbers that use one plural form.</summary>
    [Theory]
    [InlineData("en_US", "1 -1", "", "", "0 2 1.5")]
    [InlineData("fr_FR", "0 1 1.5 1.99", "", "", "2 2.0 2.5")]
    [InlineData("ar_EG", "0 1 11 100 102 2.5", "2 -2", "", "3 10 103 3.5")]
    [InlineData("pl_PL", "1", "", "2 3 4 22", "0 5 12 13 14 112 1.5")]
    [InlineData("ru_RU", "1 21 101", "", "2 3 4 22", "0 5 11 12 13 14 111")]
    [InlineData("de_DE", "100000000000000000001", "", "", "100000000000000000000 -9223372036854775808 -99999999999999999999")]
    public void PluralFormsFollowTheLanguage(
        string localeCode, string singularNumbers, string dualNumbers, string fewNumbers, string pluralNumbers)
    {
        // Languages with the same forms still divide the numbers differently: 21 is singular in
        // Russian but not in Polish, and 1.5 is singular in French but plural in English. The
        // German numbers exceed 64 bits, so the rules have to work on the decimal itself.
        var pluralizer = new Locale(localeCode).Pluralizer;
        AssertPluralForm(Plural.Singular, singularNumbers);
        AssertPluralForm(Plural.Two, dualNumbers);
        AssertPluralForm(Plural.Few, fewNumbers);
        AssertPluralForm(Plural.Plural, pluralNumbers);

        void AssertPluralForm(Plural expectedForm, string numbers)
        {
            // An empty list stands for a form that the language does not use. It yields no numbers
            // and therefore checks nothing.
            foreach (var number in numbers.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                // The invariant culture makes "1.5" mean the same on every machine. A decimal
                // keeps trailing zeros, so 2.0 also checks that they do not affect the form.
                Assert.Equal(expectedForm, pluralizer.ForDecimal(decimal.Parse(number, CultureInfo.InvariantCulture)));
            }
        }
    }

    /// <summary>
    /// The article is matched regardless of its case and merges with the preposition, as in Zu +
    /// der = zum, or stays, as in mit der. French de + des loses the article, and becomes d' before
    /// a vowel.
    /// </summary>
    [Theory]
    [InlineData("de", "Zu", "der Bauernhof", "zum Bauernhof")]
    [InlineData("de", "mit", "der Kuh", "mit der Kuh")]
    [InlineData("de", "an", "die Kuh", "an die Kuh")]
    [InlineData("es", "de", "El campo", "del campo")]
    [InlineData("it", "di", "l'albero", "dell'albero")]
    [InlineData("it", "da", "gli amici", "dagli amici")]
    [InlineData("pt", "a", "as vacas", "às vacas")]
    [InlineData("fr", "de", "des arbres", "d'arbres")]
    [InlineData("fr", "de", "des pommes", "de pommes")]
    [InlineData("fr", "à", "Les fermes", "aux fermes")]
    [InlineData("fr", "de", "l'arbre", "de l'arbre")]
    public void PrepositionsAndArticlesContract(string language, string preposition, string noun, string expected) =>
        Assert.Equal(expected, new Locale(language).Conjugator!(preposition, noun, useSpace: true));

    [Fact]
    public void AMissingNounIsLogged()
    {
        // Without a noun, the result is the preposition alone, and the problem is logged, not
        // thrown.
        Assert.Equal("de", Conjugators.Fr("de", replacement: null, useSpace: false));
        Assert.Equal(["Replacement is null. antecedent: de; culture: fr-FR"], LoggedMessages);
    }

    /// <summary>
    /// The ending of the name decides, and its case matters: boss takes only an apostrophe, but
    /// BOSS takes 's. Swedish leaves hus unchanged, Norwegian treats x and z like s, and French
    /// puts de or d' before the name, with É counting as a vowel.
    /// </summary>
    [Theory]
    [InlineData("en", "boss farm BOSS", "boss' farm's BOSS's")]
    [InlineData("da", "hus gård", "hus' gårds")]
    [InlineData("de", "Klaus Anna", "Klaus' Annas")]
    [InlineData("no", "gris box jazz ku", "gris' box' jazz' kus")]
    [InlineData("sv", "hus gård", "hus gårds")]
    [InlineData("fr", "arbre Érable pomme", "d'arbre d'Érable de pomme")]
    public void NamesTakeAPossessiveForm(string language, string names, string expected) =>
        Assert.Equal(expected, string.Join(' ', names.Split(' ').Select(name => new Locale(language).Substituter!(name))));

    /// <summary>
    /// The distance is null if the variation does not match. Otherwise, it is 32 for each tolerated difference, plus a flag for its kind: 1
    /// for the article, 2 for the case, 4 for the plural form, and 8 for the gender.
    /// </summary>
    [Theory]
    [InlineData("few", "plural", 32 + 4)]
    [InlineData("plural", "few", null)]
    [InlineData("plural", "nominative,plural", 32 + 2)]
    [InlineData("plural", "genitive,plural", null)]
    [InlineData("definite,masc", "", 32 + 1 + 32 + 8)]
    [InlineData("fem", "masc", null)]
    [InlineData("dative,fem", "dative,fem", 0)]
    public void AVariationMatchesUnlessItContradictsTheRequestedForms(
        string requestedForms, string variationForms, int? expectedDistance)
    {
        var distance = 0;
        // The two sides are not interchangeable: a request for few accepts a plural variation at
        // 32 + 4 = 36, but a request for plural rejects a few variation.
        var isMatch = ParseForms(requestedForms).Matches(ParseForms(variationForms), ignoreCase: false, ref distance);
        // The distance counts only for a match, so a mismatch is turned into null, which cannot be
        // confused with the perfect distance 0.
        int? actualDistance = isMatch ? distance : null;
        Assert.Equal(expectedDistance, actualDistance);
    }

    /// <summary>The short description has one character for article and gender, one for the case and one for the plural form.</summary>
    [Fact]
    public void WordFormsHaveAShortAndALongDescription()
    {
        var forms = ParseForms("masc,definite,genitive,plural");
        // Here, a stands for definite and masculine together, 3 for genitive and 4 for plural. The
        // long form has its own fixed order, whatever the order of the names, and a space after
        // each word.
        Assert.Equal("a34", forms.ToString());
        Assert.Equal("Definite Genitive Plural Masculine ", forms.ToStringVerbose());
        Assert.Equal("000", default(LocStringAttributes).ToString());
        Assert.Equal("", default(LocStringAttributes).ToStringVerbose());
    }

    /// <summary>The short description of the word forms can start at any index and contain additional characters.</summary>
    [Fact]
    public void WordFormsCanBeParsed() =>
        Assert.Equal(ParseForms("masc,definite,genitive,plural"), new LocStringAttributes("-a3?4", 1));

    [Fact]
    public void MergingReplacesOnlyTheGivenWordForms()
    {
        var forms = ParseForms("masc,definite,genitive");
        // The gender is set and replaces masculine. Article, case and plural form are null here,
        // so the existing values stay.
        forms.Merge(new LocStringAttributes { IsSilent = true, Gender = Gender.Feminine });
        Assert.Equal(Gender.Feminine, forms.Gender);
        Assert.Equal(Case.Genitive, forms.Case);
        Assert.Null(forms.Plural);
        Assert.True(forms.IsSilent);
    }

    /// <summary>Parses a comma-separated list of word form names.</summary>
    internal static LocStringAttributes ParseForms(string names)
    {
        // Each name is tried in every category, so the order of the names is free. This relies on
        // the FromString methods returning null for names of other categories.
        var forms = default(LocStringAttributes);
        foreach (var name in names.Split(','))
        {
            // The first name that fits a category wins, since a value that is set is not replaced.
            // An empty list gives one empty name, which sets nothing.
            forms.Gender ??= LocaleEnums.GenderFromString(name);
            forms.Article ??= LocaleEnums.ArticleFromString(name);
            forms.Case ??= LocaleEnums.CaseFromString(name);
            forms.Plural ??= LocaleEnums.PluralFromString(name);
            forms.IsObject |= name == "object";
            forms.IsSilent |= name == "silent";
            forms.IsPossessive |= name == "possessive";
        }

        return forms;
    }
}
