using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Quenza.Core.JsonUtil;

/// <summary>
/// Reads JSON token by token without building a tree. Throws an exception for malformed text, after which the reader must not be used.
/// </summary>
/// <remarks>
/// The exception is a <see cref="ParseException"/>, an <see cref="IndexOutOfRangeException"/> for a character above U+00FF between tokens,
/// or an <see cref="ArgumentException"/> for an invalid escape sequence in a string. Not thread-safe.
/// </remarks>
public partial class JsonReader
{
    /// <summary>The maximum nesting depth for methods that read or skip complete values.</summary>
    public const int MaxDepth = 256;

    private const int TableSize = 256;
    private const int ContextSize = 32;

    // Contains the first 256 characters. Any other character between tokens causes an IndexOutOfRangeException.
    private static readonly JsonToken[] TokenLookup = [.. Enumerable.Range(0, TableSize).Select(static c => GetTokenFor((char)c))];

    private readonly string _json;
    private int _position;
    private int _tokenPosition;
    private int _depth;

    public JsonReader(string jsonString, int offset = 0)
    {
        ArgumentNullException.ThrowIfNull(jsonString);
        _json = jsonString;
        _position = offset;
    }

    /// <summary>Creates an independent reader that starts at the current position of <paramref name="reader"/>.</summary>
    public JsonReader(JsonReader reader)
    {
        _json = reader._json;
        _position = reader._position;
        _tokenPosition = reader._tokenPosition;
        _depth = reader._depth;
    }

    /// <summary>Returns the next token without consuming it.</summary>
    public JsonToken Peek()
    {
        var position = _position;
        var token = FindNextToken(ref position);
        if (token == JsonToken.Undefined && position >= _json.Length)
        {
            throw CreateParseError("Cannot peek token");
        }

        return token;
    }

    public JsonToken Next()
    {
        var token = FindNextToken(ref _position);
        if (token == JsonToken.Undefined && _position >= _json.Length)
        {
            throw CreateParseError("Cannot get token");
        }

        _tokenPosition = _position;
        _position++;
        return token;
    }

    /// <summary>Reads the start of an object. Returns false for JSON null.</summary>
    public bool ReadObjectStart() => !TryReadNull(Expect(JsonToken.Null | JsonToken.ObjectBegin));

    /// <summary>Reads the name of the next member. Returns null at the end of the object.</summary>
    public JsonString? ReadKey()
    {
        var token = Next();
        if (token == JsonToken.ObjectEnd)
        {
            return null;
        }

        var keyToken = token == JsonToken.Comma ? Next() : token;
        Expect(keyToken, JsonToken.Text);
        var key = ParseString();
        Expect(JsonToken.Colon);
        return key;
    }

    /// <summary>Reads the start of an array. Returns false for JSON null.</summary>
    public bool ReadArrayStart() => !TryReadNull(Expect(JsonToken.Null | JsonToken.ArrayBegin));

    /// <summary>Returns whether the array has a first element. Call this directly after <see cref="ReadArrayStart"/>.</summary>
    public bool ReadArrayInitial()
    {
        if (Peek() != JsonToken.ArrayEnd)
        {
            return true;
        }

        Next();
        return false;
    }

    /// <summary>Returns whether the array has another element. Call this after each element.</summary>
    public bool ReadArrayNext()
    {
        var token = Next();
        if (token == JsonToken.ArrayEnd)
        {
            return false;
        }

        Expect(token, JsonToken.Comma);
        return true;
    }

    public void ReadNull() => TryReadNull(Expect(JsonToken.Null));

    public bool? ReadBool()
    {
        var token = Expect(JsonToken.Null | JsonToken.True | JsonToken.False);
        return TryReadNull(token) ? null : ParseBool(token);
    }

    public JsonString? ReadString() => TryReadNull(Expect(JsonToken.Null | JsonToken.Text)) ? null : ParseString();

    public int? ReadInt() => TryReadNull(Expect(JsonToken.Null | JsonToken.Number)) ? null : (int)ParseInteger(int.MinValue, "int");

    public long? ReadLong() => TryReadNull(Expect(JsonToken.Null | JsonToken.Number)) ? null : ParseInteger(long.MinValue, "long");

    public float? ReadFloat() => (float?)ReadDouble();

    /// <summary>Reads a number. The result is computed digit by digit and may differ slightly from the nearest double.</summary>
    public double? ReadDouble() => TryReadNull(Expect(JsonToken.Null | JsonToken.Number)) ? null : ParseDouble();

    /// <summary>Throws a <see cref="ParseException"/> with the current position.</summary>
    [DoesNotReturn]
    public virtual void ThrowError(string message)
    {
        var position = Math.Min(_position, _json.Length);
        var location = TextLocation.Create(_json, 0, position, ContextSize);
        throw new ParseException(message, location, _json[_tokenPosition..position]);
    }

    private static JsonToken GetTokenFor(char c) => c switch
    {
        '"' => JsonToken.Text,
        ',' => JsonToken.Comma,
        '-' or (>= '0' and <= '9') => JsonToken.Number,
        ':' => JsonToken.Colon,
        '[' => JsonToken.ArrayBegin,
        ']' => JsonToken.ArrayEnd,
        'f' => JsonToken.False,
        'n' => JsonToken.Null,
        't' => JsonToken.True,
        '{' => JsonToken.ObjectBegin,
        '}' => JsonToken.ObjectEnd,
        _ => char.IsWhiteSpace(c) ? JsonToken.Whitespace : JsonToken.Undefined,
    };

    private JsonToken FindNextToken(ref int position)
    {
        for (; position < _json.Length; position++)
        {
            var token = TokenLookup[_json[position]];
            if (token != JsonToken.Whitespace)
            {
                return token;
            }
        }

        return JsonToken.Undefined;
    }

    private JsonToken Expect(JsonToken allowedTokens) => Expect(Next(), allowedTokens);

    private JsonToken Expect(JsonToken token, JsonToken allowedTokens)
    {
        if ((token & allowedTokens) == 0)
        {
            throw CreateParseError($"Unexpected token '{token}' expected '{allowedTokens}'");
        }

        return token;
    }

    /// <summary>Returns whether the token is the start of the JSON literal <c>null</c>. If so, reads the rest of the literal.</summary>
    private bool TryReadNull(JsonToken token)
    {
        if (token != JsonToken.Null)
        {
            return false;
        }

        ReadLiteral("null", typeName: "null");
        return true;
    }

    private bool ParseBool(JsonToken token)
    {
        ReadLiteral(token == JsonToken.True ? "true" : "false", "bool");
        return token == JsonToken.True;
    }

    private void ReadLiteral(string literal, string typeName)
    {
        if (!_json.AsSpan(_tokenPosition).StartsWith(literal))
        {
            var position = _tokenPosition.ToString(CultureInfo.InvariantCulture);
            throw CreateParseError($"Unexpected string when {typeName} expected at '{position}'");
        }

        _position = _tokenPosition + literal.Length;
    }

    private JsonString ParseString()
    {
        if (_position >= _json.Length)
        {
            throw CreateParseError("Dummy input string");
        }

        var endPosition = _position;
        while (true)
        {
            // After an escape at the end of the text, the position can be beyond the text.
            var plainLength = _json.AsSpan(Math.Min(endPosition, _json.Length)).IndexOfAny('"', '\\');
            if (plainLength < 0)
            {
                throw CreateParseError("Unbalanced input string");
            }

            endPosition += plainLength;
            if (_json[endPosition] == '"')
            {
                break;
            }

            // Skip the backslash and the escaped character.
            endPosition += 2;
        }

        var parsedString = new JsonString(_json, _position, endPosition - _position);
        _position = endPosition + 1;
        return parsedString;
    }

    /// <summary>
    /// Throws through <see cref="ThrowError"/> and never returns. The return type allows callers to write <c>throw</c>.
    /// </summary>
    private InvalidOperationException CreateParseError(string message)
    {
        ThrowError(message);
        return new InvalidOperationException(message);
    }
}
