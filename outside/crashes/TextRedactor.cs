using System.Text;
using System.Text.RegularExpressions;
using Nexo;

namespace Outside.Crashes;

/// <summary>Masks credentials and e-mail addresses in text that leaves the program, such as log messages in crash reports.</summary>
internal static partial class TextRedactor
{
    private const int MaximumLength = 4000;

    public static string Redact(string text)
    {
        var shortened = text.Length > MaximumLength ? $"{text[..MaximumLength]}…" : text;
        var withoutFields = MaskSecretFields(shortened);
        var withoutAddresses = EmailPattern().Replace(withoutFields, SecretMask.Mask);
        return TokenPattern().Replace(withoutAddresses, MaskToken);
    }

    /// <summary>Masks secrets in a stack trace. Lines that refer to code remain unchanged.</summary>
    public static string RedactStackTrace(string trace) => string.Join(
        '\n', trace.Split('\n').Select(static line => line.AsSpan().TrimStart().StartsWith("at ") ? line : Redact(line)));

    /// <summary>Masks secrets in a value. If the name indicates a secret, such as a password, the whole value is masked.</summary>
    public static object? Redact(string name, object? value) => value switch
    {
        null => null,
        _ when SecretMask.IsSecret(name) => SecretMask.Mask,
        IReadOnlyDictionary<string, string> map =>
            map.ToDictionary(static entry => entry.Key, static entry => Redact(entry.Key, entry.Value)),
        _ => Redact($"{value}"),
    };

    /// <summary>Masks the values of secret fields. Fields can be nested, for example in the parameters of a URL.</summary>
    private static string MaskSecretFields(string text)
    {
        var masked = new StringBuilder();
        var position = 0;
        foreach (Match field in FieldPattern().Matches(text))
        {
            var value = field.Groups["value"];
            if (value.Index >= position && SecretMask.IsSecret(field.Groups["name"].Value))
            {
                masked.Append(text, position, value.Index - position).Append(SecretMask.Mask);
                position = value.Index + value.Length;
            }
        }

        return masked.Append(text, position, text.Length - position).ToString();
    }

    /// <summary>Masks a long word if it mixes letters and digits, like a key or token. Returns other words unchanged.</summary>
    private static string MaskToken(Match word)
    {
        var digitCount = word.Value.Count(char.IsAsciiDigit);
        var isMixedCase = word.Value.Any(char.IsAsciiLetterUpper) && word.Value.Any(char.IsAsciiLetterLower);
        var looksLikeToken = word.Value.Any(char.IsAsciiLetter) && digitCount >= (isMixedCase ? 1 : 4);
        return looksLikeToken ? SecretMask.Mask : word.Value;
    }

    [GeneratedRegex("""(?<![\w-])(?<name>(?>\w[\w-]*))["']?\s*[:=]\s*(?=(?<value>"(?>(?:[^"\\]|\\.)*)"?|'[^']*'?|(?:Bearer |Basic )?[^\s&,;})\]"']+))""")]
    private static partial Regex FieldPattern();

    [GeneratedRegex(@"(?<![\w.+%-])(?>[\w.+%-]+)@[\w-]+(?:\.[\w-]+)+")]
    private static partial Regex EmailPattern();

    [GeneratedRegex(@"[\w+=-]{20,}")]
    private static partial Regex TokenPattern();
}
