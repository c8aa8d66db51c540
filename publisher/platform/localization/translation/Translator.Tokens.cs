using Quenza.Core.QLogger;

namespace Quenza.Content.QLocalization;

public partial class Translator
{
    /// <summary>Creates a token for inserting one localized string into another, with additional grammatical forms and flags.</summary>
    /// <param name="attribute">Comma-separated names of grammatical forms and flags, such as "fem,object".</param>
    public override LocalizerToken? TK(string bundleName, string key, string? attribute, decimal? count)
    {
        var token = TK(bundleName, key, count);
        foreach (var word in attribute?.Split(',') ?? [])
        {
            SetAttribute(ref token!.Attributes, word);
        }

        return token;
    }

    public override LocalizerToken? TK(string bundleName, string key, decimal? count) => TK(CurrentLocale, bundleName, key, count);

    /// <summary>Creates a token for inserting one localized string into another, in the plural form for a count.</summary>
    public override LocalizerToken? TK(Locale locale, string bundleName, string key, decimal? count)
    {
        try
        {
            // Tokens have no replacements, so those set by the interceptor are ignored.
            object?[]? replacements = null;
            LookupStringInterceptor?.Invoke(ref locale, ref bundleName, ref key, ref replacements);
            if (FindLocalizer(locale, bundleName) is { } localizer)
            {
                return localizer.CreateTokenDecimal(bundleName, key, count);
            }

            Log<Translator>.Error(TokenErrorMessage, bundleName, key);
        }
        catch (Exception e)
        {
            Log<Translator>.Error(e, TokenErrorMessage, bundleName, key);
        }

        return new LocalizerToken(locale, "");
    }

    public override LocalizerToken? TN(string name, Gender? gender) => TN(CurrentLocale, name, gender);

    public override LocalizerToken? TN(Locale locale, string name, Gender? gender)
    {
        var token = new LocalizerToken(locale, name);
        token.Attributes.Gender = gender;
        token.Attributes.IsName = true;
        return token;
    }

    public override LocalizerToken? TS(Gender? gender) => TN(CurrentLocale, "", gender);

    /// <summary>Sets the grammatical form or flag with the given name. Unknown names are ignored.</summary>
    private static void SetAttribute(ref LocStringAttributes attributes, string name)
    {
        attributes.Gender = LocaleEnums.GenderFromString(name) ?? attributes.Gender;
        attributes.Article = LocaleEnums.ArticleFromString(name) ?? attributes.Article;
        attributes.Plural = LocaleEnums.PluralFromString(name) ?? attributes.Plural;
        attributes.Case = LocaleEnums.CaseFromString(name) ?? attributes.Case;
        attributes.IsPossessive |= name == "possessive";
        attributes.IsObject |= name == "object";
        attributes.IsSilent |= name == "silent";
        attributes.IsName |= name == "name";
    }
}
