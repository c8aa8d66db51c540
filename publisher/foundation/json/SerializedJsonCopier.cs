using System.Globalization;

namespace Quenza.Core.JsonUtil;

/// <summary>Validates existing JSON while copying it into a writer.</summary>
/// <remarks>
/// The text can be a list of object members without braces. It can also close objects and arrays that were opened before the text.
/// </remarks>
internal ref struct SerializedJsonCopier(JsonWriter writer, string text)
{
    private int _index;

    // The last character other than white space. Determines which tokens may follow.
    private char _lastCharacter = ' ';

    // "true" and "false" end with an e, "null" with an l.
    private readonly bool IsAfterValue => _lastCharacter is '"' or ']' or '}' or 'e' or 'l' || char.IsAsciiDigit(_lastCharacter);

    public void Copy()
    {
        while (_index < text.Length)
        {
            CopyToken(text[_index]);
        }

        if (_lastCharacter == ',')
        {
            throw CreateException("Ending comma in serialized JSON string.  String: {0}", text);
        }
    }

    private static bool IsWhitespace(char c) => c is ' ' or '\t' or '\r' or '\n';

    private static ArgumentException CreateException(string format, params object[] arguments) =>
        new(string.Format(CultureInfo.InvariantCulture, format, arguments));

    private void CopyToken(char c)
    {
        switch (c)
        {
            case ' ' or '\t' or '\r' or '\n':
                _index++;
                break;
            case '"':
                Require(!IsAfterValue, "Unexpected string start in serialized json string at index {0}.  String: {1}");
                CopyString();
                break;
            case ',':
                Require(IsAfterValue, "Unexpected comma in serialized JSON string at index {0}.  String: {1}");
                writer.WriteComma();
                MovePast(c);
                break;
            case ':':
                Require(
                    _lastCharacter == '"' && writer.CanWriteKey(),
                    "Unexpected colon not after a string terminator for an object key at index {0}.  String: {1}");
                writer.WriteRaw(":");
                MovePast(c);
                break;
            case '[' or '{' or ']' or '}':
                CopyBracket(c);
                break;
            case 't':
                CopyLiteral("true");
                break;
            case 'f':
                CopyLiteral("false");
                break;
            case 'n':
                CopyLiteral("null");
                break;
            case '-' or (>= '0' and <= '9'):
                CopyNumber(c);
                break;
            default:
                throw CreateException("Unexpected character '{0}' in serialized JSON string at index {1}.  String: {2}", c, _index, text);
        }
    }

    private void CopyBracket(char c)
    {
        switch (c)
        {
            case '[':
                Require(!IsAfterValue, "Unexpected array start in serialized JSON string at index {0}.  String: {1}");
                writer.OpenGroup(GroupType.Array, c);
                break;
            case '{':
                Require(!IsAfterValue, "Unexpected object start in serialized JSON string at index {0}.  String: {1}");
                writer.OpenGroup(GroupType.Object, c);
                break;
            case ']':
                Require(
                    writer.TryPopGroup(GroupType.Array) && _lastCharacter is not (':' or ','),
                    "Serialized JSON string will unexpectedly terminate an array at index {0}.  String: {1}");
                writer.WriteClosingBracket(c);
                break;
            default:
                Require(
                    writer.TryPopGroup(GroupType.Object) && _lastCharacter is not (':' or ','),
                    "Serialized JSON string will unexpectedly terminate an object at index {0}.  String: {1}");
                writer.WriteClosingBracket(c);
                break;
        }

        MovePast(c);
    }

    private void CopyLiteral(string literal)
    {
        Require(
            !IsAfterValue && string.CompareOrdinal(text, _index, literal, 0, literal.Length) == 0,
            "Unexpected token in serialized JSON string at index {0}.  String: {1}");
        writer.WriteRaw(literal);
        _index += literal.Length;
        _lastCharacter = literal[^1];
    }

    private void CopyNumber(char firstCharacter)
    {
        if (IsAfterValue)
        {
            throw CreateException(
                "Unexpected number start {0} in serialized json string at index {1}.  String: {2}", firstCharacter, _index, text);
        }

        var numberStart = _index;
        var hasPoint = false;
        var hasExponent = false;
        _index++;
        while (_index < text.Length && !IsWhitespace(text[_index]) && text[_index] is not (',' or ']' or '}'))
        {
            var c = text[_index];
            switch (c)
            {
                case >= '0' and <= '9':
                    break;
                case '+' or '-' when text[_index - 1] is 'e' or 'E':
                    break;
                case '+' or '-':
                    throw CreateException(
                        "Serialized json string has {0} not at beginning or immediately after exponent at index {1}.  String: {2}",
                        c,
                        _index,
                        text);
                case '.':
                    Require(!hasPoint && !hasExponent, "Serialized json string has an unexpected decimal at index {0}.  String: {1}");
                    hasPoint = true;
                    break;
                case 'e' or 'E':
                    Require(!hasExponent, "Serialized JSON string has a number with multiple exponents at index {0}.  String: {1}");
                    hasExponent = true;
                    break;
                default:
                    throw CreateException("Unexpected character {0} in serialized JSON string at index {1}.  String: {2}", c, _index, text);
            }

            _index++;
        }

        writer.WriteRaw(text.AsSpan(numberStart, _index - numberStart));
        _lastCharacter = text[_index - 1];
    }

    private void CopyString()
    {
        var stringStart = _index;
        _index++;
        while (_index < text.Length && text[_index] != '"')
        {
            var c = text[_index];
            if (c < ' ')
            {
                throw CreateException("Unescaped control character {0} found in JSON string at index {1}.  String: {2}", (int)c, _index, text);
            }

            if (c == '\\')
            {
                _index++;
                ValidateEscape();
            }

            _index++;
        }

        if (_index >= text.Length)
        {
            throw CreateException("String unterminated in serialized JSON string.  String: {0}", text);
        }

        _index++;
        writer.WriteRaw(text.AsSpan(stringStart, _index - stringStart));
        _lastCharacter = '"';
    }

    private readonly void ValidateEscape()
    {
        // If the text ends after the backslash, CopyString reports that the string is unterminated.
        if (_index >= text.Length || text[_index] is '"' or '/' or '\\' or 'b' or 'f' or 'n' or 'r' or 't')
        {
            return;
        }

        if (text[_index] != 'u')
        {
            throw CreateException("Unexpected escape sequence \\{0} in JSON string at index {1}.  String: {2}", text[_index], _index - 1, text);
        }

        // The digits and at least the closing quote must follow.
        const int DigitCount = 4;
        Require(
            _index + DigitCount + 1 < text.Length,
            "Unexpected end of string where hex digit is expected in serialized JSON string at index {0}.  String: {1}");
        for (var i = _index + 1; i <= _index + DigitCount; i++)
        {
            if (!char.IsAsciiHexDigit(text[i]))
            {
                throw CreateException(
                    "Unexpected character {0} where hex digit expected in serialized JSON string at index {1}.  String: {2}",
                    text[i],
                    i,
                    text);
            }
        }
    }

    private void MovePast(char c)
    {
        _lastCharacter = c;
        _index++;
    }

    private readonly void Require(bool condition, string format)
    {
        if (!condition)
        {
            throw CreateException(format, _index, text);
        }
    }
}
