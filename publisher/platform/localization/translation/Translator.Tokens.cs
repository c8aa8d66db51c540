using Quenza.Core.QLogger;

namespace Quenza.Content.QLocalization;

public partial class Translator
{
    public override LocalizerToken? TK(string bundleName, string key, string? attribute, decimal? count)
    {
        var token = TK(bundleName, key, count);
        foreach (var word in attribute?.Split(',') ?? [])
        {
            Mark(ref token!.Attributes, word);
        }

        return token;
    }

    public override LocalizerToken? TK(string bundleName, string key, decimal? count) => TK(Current, bundleName, key, count);

    public override LocalizerToken? TK(Locale locale, string bundleName, string key, decimal? count)
    {
        try
        {
            object?[]? replacements = null;
            LookupStringInterceptor?.Invoke(ref locale, ref bundleName, ref key, ref replacements);
            if (Find(locale, bundleName) is { } localizer)
            {
                return localizer.CreateTokenDecimal(bundleName, key, count);
            }

            Log<Translator>.Error(TokenFailed, bundleName, key);
        }
        catch (Exception e)
        {
            Log<Translator>.Error(e, TokenFailed, bundleName, key);
        }

        return new LocalizerToken(locale, "");
    }

    public override LocalizerToken? TN(string name, Gender? gender) => TN(Current, name, gender);

    public override LocalizerToken? TN(Locale locale, string name, Gender? gender)
    {
        var token = new LocalizerToken(locale, name);
        token.Attributes.Gender = gender;
        token.Attributes.IsName = true;
        return token;
    }

    public override LocalizerToken? TS(Gender? gender) => TN(Current, "", gender);

    /// <summary>Sets the word form or flag with the given name. Unknown names are ignored.</summary>
    private static void Mark(ref LocStringAttributes attributes, string word)
    {
        attributes.Gender = LocaleEnums.GenderFromString(word) ?? attributes.Gender;
        attributes.Article = LocaleEnums.ArticleFromString(word) ?? attributes.Article;
        attributes.Plural = LocaleEnums.PluralFromString(word) ?? attributes.Plural;
        attributes.Case = LocaleEnums.CaseFromString(word) ?? attributes.Case;
        attributes.IsPossessive |= word == "possessive";
        attributes.IsObject |= word == "object";
        attributes.IsSilent |= word == "silent";
        attributes.IsName |= word == "name";
    }
}
