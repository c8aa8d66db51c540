/*
 * Builds one JSON object as text in a pooled buffer. Callers create the writer with new, call Put
 * for each property, and finish with CloseWithSuffix. Each Put starts with AppendKey, which also
 * writes the opening brace or the comma, so at least one Put must come before the end. Pass the
 * writer by reference: a copy would lose track of what has been written.
 */
using System.Buffers;
using System.Globalization;
using System.Runtime.CompilerServices;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Writes a flat JSON object in ASCII. Used for every event stored on disk, because it is about twice as fast as the general JSON writer.
/// </summary>
internal ref struct AsciiJsonWriter()
{
    private const int InitialCapacity = 512;

    /// <summary>
    /// Printable ASCII from space (0x20) to tilde (0x7E), without the quote and the backslash.
    /// Other characters are escaped.
    /// </summary>
    private static readonly SearchValues<char> UnescapedCharacters = SearchValues.Create(
        [.. Enumerable.Range(' ', '~' - ' ' + 1).Select(static c => (char)c).Where(static c => c is not ('"' or '\\'))]);

    private DefaultInterpolatedStringHandler _builder = new(InitialCapacity, 0, CultureInfo.InvariantCulture);
    private char _separator = '{';

    public void Put(string key, string? text)
    {
        AppendKey(key);
        if (text == null)
        {
            _builder.AppendLiteral("null");
            return;
        }

        _builder.AppendLiteral("\"");
        var remaining = text.AsSpan();
        var index = remaining.IndexOfAnyExcept(UnescapedCharacters);
        // Copies each plain run in one piece and escapes the character that ends it. For a"b,
        // index is 1: a is copied, the quote is escaped, and b is left for the append after the
        // loop.
        while (index >= 0)
        {
            _builder.AppendFormatted(remaining[..index]);
            AppendEscaped(remaining[index]);
            remaining = remaining[(index + 1)..];
            index = remaining.IndexOfAnyExcept(UnescapedCharacters);
        }

        _builder.AppendFormatted(remaining);
        _builder.AppendLiteral("\"");
    }

    public void Put(string key, bool flag)
    {
        AppendKey(key);
        _builder.AppendLiteral(flag ? "true" : "false");
    }

    public void Put(string key, int number)
    {
        AppendKey(key);
        _builder.AppendFormatted(number);
    }

    /// <summary>Closes the object and returns its text, followed by a suffix. The writer cannot be used afterwards.</summary>
    public string CloseWithSuffix(string suffix)
    {
        _builder.AppendLiteral("}");
        _builder.AppendLiteral(suffix);
        return _builder.ToStringAndClear();
    }

    private void AppendEscaped(char c)
    {
        switch (c)
        {
            case '"':
                _builder.AppendLiteral("\\\"");
                break;
            case '\\':
                _builder.AppendLiteral(@"\\");
                break;
            case '\b':
                _builder.AppendLiteral("\\b");
                break;
            case '\t':
                _builder.AppendLiteral("\\t");
                break;
            case '\n':
                _builder.AppendLiteral("\\n");
                break;
            case '\f':
                _builder.AppendLiteral("\\f");
                break;
            case '\r':
                _builder.AppendLiteral("\\r");
                break;
            default:
                _builder.AppendLiteral("\\u");
                _builder.AppendFormatted((int)c, "x4");
                break;
        }
    }

    /// <summary>
    /// The key is written as it is, so it must not contain characters that need escaping.
    /// </summary>
    private void AppendKey(string key)
    {
        _builder.AppendFormatted(_separator);
        _separator = ',';
        _builder.AppendLiteral("\"");
        _builder.AppendLiteral(key);
        _builder.AppendLiteral("\":");
    }
}
