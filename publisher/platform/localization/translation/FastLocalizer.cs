using System.Globalization;
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>
/// Translates strings that it finds in a string lookup. Neither the localizer nor the tokens that it creates are thread-safe.
/// </summary>
public partial class FastLocalizer(IStringLookup stringLookup, Locale locale, LocalizationSettings settings) : ILocalizer
{
    public Locale Locale => locale;

    public virtual bool Exists(string bundleName, string key) => stringLookup.Exists(bundleName, key);

    public virtual LocalizerToken CreateTokenDecimal(string bundleName, string key, decimal? count)
    {
        var token = new LocalizerToken(locale, stringLookup, bundleName, key);
        token.SetCountDecimal(count);
        return token;
    }

    public virtual LocalizerToken CreateToken(string bundleName, string key, double? count)
    {
        var token = new LocalizerToken(locale, stringLookup, bundleName, key);
        token.SetCount(count);
        return token;
    }

    /// <summary>Returns a token's text in the grammatical form required by a placeholder in a message.</summary>
    public virtual string? GetString(LocalizerToken token, int tokenIndex, string messageKey, string messageBundleName)
    {
        token.Attributes.Merge(stringLookup.GetReplacementAttributes(messageBundleName, messageKey, tokenIndex));
        if (token.Value == null)
        {
            token.Attributes.Plural ??= Plural.Singular;
            token.Value = token.LookupValue();
        }

        // The token keeps its base form. Otherwise, it would get a second ending when it is used again.
        if (token.Attributes.IsPossessive && token.Value != null && locale.Substituter != null)
        {
            return locale.Substituter(token.Value);
        }

        return token.Value;
    }

    /// <summary>Returns a translated string with its placeholders replaced.</summary>
    public virtual string? Translate(string bundleName, string key, object?[]? replacements)
    {
        var text = stringLookup.GetString(bundleName, key);
        if (text != null && replacements is { Length: > 0 })
        {
            var attributes = GetAllReplacementAttributes(bundleName, key, text, replacements);

            // "Case" means the grammatical case. The chosen variation determines the cases of the inserted words, not the reverse.
            text = stringLookup.GetBestVariation(bundleName, key, ignoreCase: true, attributes);
            ApplyAttributes(replacements, attributes);
            text = Substitute(text, replacements, key, bundleName);
        }

        return settings.MissingStringsReturnToken && string.IsNullOrEmpty(text) ? $"[{key}]" : text;
    }

    public virtual IReadOnlyDictionary<string, int>? GetNamedReplacements(string bundleName, string key) =>
        stringLookup.GetNamedReplacements(bundleName, key);

    public virtual Result<LoadError> LoadStringData(Stream stream)
    {
        var mergeResult = stringLookup.Merge(stream);
        if (mergeResult.IsSuccessful)
        {
            return Result<LoadError>.Success();
        }

        var error = mergeResult.ErrorValue == DeserializationError.InvalidFormat ? LoadError.InvalidFormat : LoadError.Unknown;
        return Result<LoadError>.Error(error, mergeResult.ErrorInfo?.Message, exception: mergeResult.ErrorInfo?.Exception);
    }

    public virtual IReadOnlyList<string> GetBundles() => stringLookup.GetBundles();

    /// <summary>Returns the grammatical forms of the values that replace the placeholders. Only tokens have grammatical forms.</summary>
    public virtual LocStringAttributes[] GetAllReplacementAttributes(string bundle, string key, string value, object?[] replacements)
    {
        var attributes = new LocStringAttributes[replacements.Length];
        for (var i = 0; i < replacements.Length; i++)
        {
            if (replacements[i] is LocalizerToken token)
            {
                token.Attributes.Merge(stringLookup.GetReplacementAttributes(bundle, key, i));
                token.Attributes.Plural ??= Plural.Singular;
                attributes[i] = token.Attributes;
            }
        }

        return attributes;
    }

    public virtual string? GetOriginalString(string bundleName, string lookupKey)
    {
        var text = stringLookup.GetString(bundleName, lookupKey);
        foreach (var (name, index) in GetNamedReplacements(bundleName, lookupKey) ?? new Dictionary<string, int>())
        {
            var numberedPlaceholder = string.Create(CultureInfo.InvariantCulture, $"{{{index}}}");
            text = text?.Replace(numberedPlaceholder, $"{{{name}}}", StringComparison.Ordinal);
        }

        return text;
    }

    /// <summary>
    /// Removes replacements that only determine the form of the surrounding text, because they are not displayed. Sets the grammatical
    /// cases of the other tokens to those that the chosen variation requires.
    /// </summary>
    private static void ApplyAttributes(object?[] replacements, LocStringAttributes[] attributes)
    {
        for (var i = 0; i < replacements.Length; i++)
        {
            if (attributes[i].IsSilent)
            {
                replacements[i] = null;
            }
            else if (replacements[i] is LocalizerToken token && attributes[i].Case is { } requiredCase)
            {
                token.Attributes.Case = requiredCase;
            }
        }
    }
}
