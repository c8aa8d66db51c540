/*
 * Turns names and values into the text of one JSON object, appending everything to a single
 * buffer. Put writes one property, with PutKey supplying the punctuation before it and PutEscaped
 * the characters that cannot be copied as they are. End closes the object and gives the buffer
 * back to the pool, so it is called once, last, and after at least one Put. Pass the instance by
 * reference, because a copy would not see later changes to its state.
 */
using System.Buffers;
using System.Globalization;
using System.Runtime.CompilerServices;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Writes a flat JSON object in ASCII. Faster than the general JSON writer, because every event is converted before it is stored on disk.
/// </summary>
internal ref struct AsciiObject()
{
    /// <summary>
    /// Only the starting size; the buffer grows for longer texts.
    /// </summary>
    private const int UsualLength = 512;

    private static readonly SearchValues<char> Plain = SearchValues.Create(
        [.. Enumerable.Range(' ', '~' - ' ' + 1).Select(static c => (char)c).Where(static c => c is not ('"' or '\\'))]);

    private DefaultInterpolatedStringHandler _text = new(UsualLength, 0, CultureInfo.InvariantCulture);
    /// <summary>
    /// Becomes a comma after the first key. The brace is set only by new; a default instance would
    /// have '\0' here.
    /// </summary>
    private char _before = '{';

    public void Put(string key, string? text)
    {
        PutKey(key);
        if (text == null)
        {
            _text.AppendLiteral("null");
            return;
        }

        _text.AppendLiteral("\"");
        var remaining = text.AsSpan();
        var index = remaining.IndexOfAnyExcept(Plain);
        // Each pass handles one special character. A text without any skips the loop and is copied
        // whole below.
        while (index >= 0)
        {
            _text.AppendFormatted(remaining[..index]);
            PutEscaped(remaining[index]);
            remaining = remaining[(index + 1)..];
            index = remaining.IndexOfAnyExcept(Plain);
        }

        _text.AppendFormatted(remaining);
        _text.AppendLiteral("\"");
    }

    public void Put(string key, bool flag)
    {
        PutKey(key);
        _text.AppendLiteral(flag ? "true" : "false");
    }

    public void Put(string key, int number)
    {
        PutKey(key);
        _text.AppendFormatted(number);
    }

    /// <summary>Closes the object and returns its text, followed by another text. The writer cannot be used afterwards.</summary>
    public string End(string following)
    {
        _text.AppendLiteral("}");
        _text.AppendLiteral(following);
        return _text.ToStringAndClear();
    }

    private void PutEscaped(char c)
    {
        switch (c)
        {
            case '"':
                _text.AppendLiteral("\\\"");
                break;
            case '\\':
                _text.AppendLiteral(@"\\");
                break;
            case '\b':
                _text.AppendLiteral("\\b");
                break;
            case '\t':
                _text.AppendLiteral("\\t");
                break;
            case '\n':
                _text.AppendLiteral("\\n");
                break;
            case '\f':
                _text.AppendLiteral("\\f");
                break;
            case '\r':
                _text.AppendLiteral("\\r");
                break;
            default:
                _text.AppendLiteral("\\u");
                _text.AppendFormatted((int)c, "x4");
                break;
        }
    }

    /// <summary>
    /// Does not escape the key, so callers must pass printable ASCII without quotes or backslashes.
    /// </summary>
    private void PutKey(string key)
    {
        _text.AppendFormatted(_before);
        _before = ',';
        _text.AppendLiteral("\"");
        _text.AppendLiteral(key);
        _text.AppendLiteral("\":");
    }
}
