/*
 * Turns JSON text into plain .NET values by recursive descent over a single string. TryParse reads
 * one value and then requires the end of the text. TryReadValue picks a reader by the first
 * character, and the object and array readers call it again for their contents. The methods share
 * _index, which moves forward past the consumed text, so an instance can parse its text only once.
 * A value that cannot be read makes false travel up to TryParse, and the out value may then hold a
 * partial result that must be ignored.
 */
using System.Globalization;
using System.Text;

namespace Quenza.Core.JsonUtil;

/// <summary>Parses a complete JSON text strictly. Never throws.</summary>
/// <remarks>Unlike <c>System.Text.Json</c>, accepts unpaired surrogates, which truncated names can contain.</remarks>
internal ref struct JsonParser(string text)
{
    /// <summary>
    /// Position of the next unread character. It can equal text.Length, where text[_index] would
    /// throw.
    /// </summary>
    private int _index;
    /// <summary>
    /// Number of objects and arrays that are open at the current position.
    /// </summary>
    private int _depth;

    public bool TryParse(out object? value)
    {
        if (!TryReadValue(out value))
        {
            return false;
        }

        // Rejects trailing content. In "1 2", the value ends at index 1, the space is skipped, and
        // index 2 is not the length 3.
        SkipWhitespace();
        return _index == text.Length;
    }

    private bool TryReadValue(out object? value)
    {
        value = null;
        SkipWhitespace();
        // The end of the text is mapped to a character that matches no case, so TryReadNumber
        // finds no digit and returns false.
        var firstCharacter = _index < text.Length ? text[_index] : '\0';
        switch (firstCharacter)
        {
            case '{' or '[':
                return TryReadObjectOrArray(out value);
            case '"':
                var isString = TryReadString(out var parsedString);
                value = parsedString;
                return isString;
            case 't':
                value = true;
                return TryConsume("true");
            case 'f':
                value = false;
                return TryConsume("false");
            // The value is already null here, so only the returned boolean tells a parsed null
            // from a failure.
            case 'n':
                return TryConsume("null");
            default:
                return TryReadNumber(out value);
        }
    }

    private bool TryReadObjectOrArray(out object? value)
    {
        value = null;
        // Each level uses more of the stack, and a stack overflow cannot be caught. The check
        // comes before the increment, so exactly MaxDepth nested levels are accepted.
        if (_depth == JsonReader.MaxDepth)
        {
            return false;
        }

        _depth++;
        var isObject = text[_index] == '{';
        _index++;
        var isValid = isObject ? TryReadObject(out value) : TryReadArray(out value);
        _depth--;
        return isValid;
    }

    private bool TryReadObject(out object? value)
    {
        var members = new Dictionary<string, object?>();
        value = members;
        // The empty object needs its own check, because the loop requires a member at its start
        // and after each comma. This is also why {"a":1,} is rejected.
        if (TryConsumeAfterWhitespace('}'))
        {
            return true;
        }

        do
        {
            SkipWhitespace();
            if (!TryReadString(out var key) || !TryConsumeAfterWhitespace(':') || !TryReadValue(out var member))
            {
                return false;
            }

            // The indexer overwrites an earlier member with the same key, where Add would throw.
            members[key] = member;
        }
        while (TryConsumeAfterWhitespace(','));

        return TryConsumeAfterWhitespace('}');
    }

    private bool TryReadArray(out object? value)
    {
        var elements = new List<object?>();
        value = elements;
        if (TryConsumeAfterWhitespace(']'))
        {
            return true;
        }

        do
        {
            // For [1,] this call meets the closing bracket, finds no number and fails, so trailing
            // commas are rejected.
            if (!TryReadValue(out var element))
            {
                return false;
            }

            elements.Add(element);
        }
        while (TryConsumeAfterWhitespace(','));

        return TryConsumeAfterWhitespace(']');
    }

    private bool TryReadNumber(out object? value)
    {
        value = null;
        var numberStart = _index;
        _ = TryConsume("-");
        // A leading zero is the whole integer part. For 01, only the 0 is consumed, and the caller
        // then fails on the leftover 1.
        if (!TryConsume("0") && !TryConsumeDigits())
        {
            return false;
        }

        var hasFraction = TryConsume(".");
        if (hasFraction && !TryConsumeDigits())
        {
            return false;
        }

        var hasExponent = TryConsume("e") || TryConsume("E");
        if (hasExponent)
        {
            _ = TryConsume("+") || TryConsume("-");
            if (!TryConsumeDigits())
            {
                return false;
            }
        }

        var number = text.AsSpan(numberStart, _index - numberStart);
        // 1.0 and 1e2 skip this branch and become doubles although they are whole numbers.
        // 9223372036854775808 is one above the maximum of long, so TryParse fails and it becomes a
        // double too.
        if (!hasFraction && !hasExponent && long.TryParse(number, CultureInfo.InvariantCulture, out var integer))
        {
            value = integer;
            return true;
        }

        // The span has already been checked against the number syntax, so its format cannot cause
        // an exception. A number that is too large, such as 1e999, gives infinity.
        value = double.Parse(number, CultureInfo.InvariantCulture);
        return true;
    }

    private bool TryReadString(out string value)
    {
        value = "";
        if (!TryConsume("\""))
        {
            return false;
        }

        // Stays null until the first escape, so a string without escapes is copied from the text
        // in one step.
        StringBuilder? unescaped = null;
        while (true)
        {
            var remaining = text.AsSpan(_index);
            var plainLength = remaining.IndexOfAny('"', '\\');
            // Fails if the string is not terminated or contains a raw control character, which
            // JSON allows only as an escape.
            if (plainLength < 0 || remaining[..plainLength].IndexOfAnyInRange('\0', '\x1f') >= 0)
            {
                return false;
            }

            // Moves past the plain characters and the quote or backslash that ends them. For
            // "a\tb", the first pass appends a and the tab, and the second pass appends b and
            // returns.
            _index += plainLength + 1;
            if (remaining[plainLength] == '"')
            {
                value = unescaped == null ? remaining[..plainLength].ToString() : unescaped.Append(remaining[..plainLength]).ToString();
                return true;
            }

            unescaped = (unescaped ?? new StringBuilder()).Append(remaining[..plainLength]);
            if (!TryReadEscape(out var c))
            {
                return false;
            }

            unescaped.Append(c);
        }
    }

    /// <summary>
    /// Expects _index to be just after the backslash, and leaves it after the escape on success.
    /// </summary>
    private bool TryReadEscape(out char c)
    {
        if (_index >= text.Length)
        {
            c = '\0';
            return false;
        }

        c = text[_index];
        _index++;
        switch (c)
        {
            case '"' or '\\' or '/':
                return true;
            case 'b':
                c = '\b';
                return true;
            case 'f':
                c = '\f';
                return true;
            case 'n':
                c = '\n';
                return true;
            case 'r':
                c = '\r';
                return true;
            case 't':
                c = '\t';
                return true;
            case 'u':
                return TryReadUnicodeEscape(out c);
            default:
                return false;
        }
    }

    /// <summary>
    /// Reads one UTF-16 code unit. A surrogate pair written as two escapes becomes whole when the
    /// caller appends both halves, and an unpaired half is kept as it is.
    /// </summary>
    private bool TryReadUnicodeEscape(out char c)
    {
        const int DigitCount = 4;
        c = '\0';
        for (var i = 0; i < DigitCount; i++)
        {
            var digit = _index < text.Length ? JsonString.ParseHexDigit(text[_index]) : -1;
            if (digit < 0)
            {
                return false;
            }

            // Shifts the earlier digits left by four bits to make room for the new one. For 00e9,
            // the value goes from 0 to 0, 0xe and 0xe9.
            c = (char)((c << 4) | digit);
            _index++;
        }

        return true;
    }

    private bool TryConsumeDigits()
    {
        var start = _index;
        while (_index < text.Length && char.IsAsciiDigit(text[_index]))
        {
            _index++;
        }

        return _index > start;
    }

    /// <summary>
    /// Moves _index only after a full match, so callers can try alternatives in turn. Near the end
    /// of the text, the shorter remainder compares as unequal, so no bounds check is needed.
    /// </summary>
    private bool TryConsume(string expected)
    {
        if (string.CompareOrdinal(text, _index, expected, 0, expected.Length) != 0)
        {
            return false;
        }

        _index += expected.Length;
        return true;
    }

    private bool TryConsumeAfterWhitespace(char expected)
    {
        SkipWhitespace();
        if (_index >= text.Length || text[_index] != expected)
        {
            return false;
        }

        _index++;
        return true;
    }

    /// <summary>
    /// Accepts only the four white-space characters of JSON, whereas char.IsWhiteSpace would also
    /// let through others, such as the no-break space.
    /// </summary>
    private void SkipWhitespace()
    {
        while (_index < text.Length && text[_index] is ' ' or '\t' or '\n' or '\r')
        {
            _index++;
        }
    }
}
