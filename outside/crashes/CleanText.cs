using System.Text;
using System.Text.RegularExpressions;
using Nexo;

namespace Outside.Crashes;

/// <summary>Masks credentials and e-mail addresses in texts that leave the program, such as log messages in crash reports.</summary>
internal static partial class CleanText
{
    private const int Longest = 4000;

    public static string Of(string text) => Opaque().Replace(
        Email().Replace(HideFields(text.Length > Longest ? $"{text[..Longest]}…" : text), SecretMask.Mask), HideOpaque);

    /// <summary>Masks secrets in a stack trace. Lines that refer to code remain unchanged.</summary>
    public static string OfTrace(string trace) => string.Join(
        '\n', trace.Split('\n').Select(static line => line.AsSpan().TrimStart().StartsWith("at ") ? line : Of(line)));

    /// <summary>Masks a named value, completely if its name indicates a secret.</summary>
    public static object? Of(string name, object? value) => value switch
    {
        null => null,
        _ when SecretMask.IsSecret(name) => SecretMask.Mask,
        IReadOnlyDictionary<string, string> map => map.ToDictionary(static entry => entry.Key, static entry => Of(entry.Key, entry.Value)),
        _ => Of($"{value}"),
    };

    /// <summary>Masks the values of secret fields. Fields can be nested, for example in the parameters of a URL.</summary>
    private static string HideFields(string text)
    {
        var (hidden, written) = (new StringBuilder(), 0);
        foreach (Match field in Field().Matches(text))
        {
            var value = field.Groups["value"];
            if (value.Index >= written && SecretMask.IsSecret(field.Groups["name"].Value))
            {
                hidden.Append(text, written, value.Index - written).Append(SecretMask.Mask);
                written = value.Index + value.Length;
            }
        }

        return hidden.Append(text, written, text.Length - written).ToString();
    }

    /// <summary>Masks words that look like keys and tokens, which are long and mix letters with digits.</summary>
    private static string HideOpaque(Match word)
    {
        var digits = word.Value.Count(char.IsAsciiDigit);
        var isMixed = word.Value.Any(char.IsAsciiLetterUpper) && word.Value.Any(char.IsAsciiLetterLower);
        return digits > (isMixed ? 0 : 3) && word.Value.Any(char.IsAsciiLetter) ? SecretMask.Mask : word.Value;
    }

    [GeneratedRegex("""(?<![\w-])(?<name>(?>\w[\w-]*))["']?\s*[:=]\s*(?=(?<value>"(?>(?:[^"\\]|\\.)*)"?|'[^']*'?|(?:Bearer |Basic )?[^\s&,;})\]"']+))""")]
    private static partial Regex Field();

    [GeneratedRegex(@"(?<![\w.+%-])(?>[\w.+%-]+)@[\w-]+(?:\.[\w-]+)+")]
    private static partial Regex Email();

    [GeneratedRegex(@"[\w+=-]{20,}")]
    private static partial Regex Opaque();
}
