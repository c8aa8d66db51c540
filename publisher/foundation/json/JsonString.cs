using System.Text;

namespace Quenza.Core.JsonUtil;

/// <summary>A string in a JSON text, stored as a position in that text.</summary>
/// <remarks>Escapes are resolved only when the string is converted, measured, hashed or compared. An invalid escape throws at that point.</remarks>
public readonly struct JsonString(string s, int offset, int length) : IEquatable<JsonString>, IEquatable<string>
{
    public JsonString(string s)
        : this(s, 0, s.Length)
    {
    }

    /// <summary>The complete JSON text.</summary>
    public string BaseString { get; } = s;

    /// <summary>The index of the first character after the opening quote.</summary>
    public int Offset { get; } = offset;

    public int EscapedLength { get; } = length;

    public bool IsEmpty => EscapedLength == 0;

    /// <summary>The number of characters after resolving escapes.</summary>
    public int Length
    {
        get
        {
            var length = 0;
            for (var rest = Escaped; !rest.IsEmpty; length++)
            {
                TakeCharacter(ref rest);
            }

            return length;
        }
    }

    private ReadOnlySpan<char> Escaped => BaseString.AsSpan(Offset, EscapedLength);

    public static bool operator ==(JsonString left, JsonString right) => left.Equals(right);

    public static bool operator !=(JsonString left, JsonString right) => !left.Equals(right);

    public static bool operator ==(JsonString left, string right) => left.Equals(right);

    public static bool operator !=(JsonString left, string right) => !left.Equals(right);

    public static bool operator ==(string left, JsonString right) => right.Equals(left);

    public static bool operator !=(string left, JsonString right) => !right.Equals(left);

    /// <summary>Returns the value of a hexadecimal digit, or -1 if the character is not one.</summary>
    public static int ParseHexDigit(char c) => c switch
    {
        >= '0' and <= '9' => c - '0',
        >= 'a' and <= 'f' => c - 'a' + 10,
        >= 'A' and <= 'F' => c - 'A' + 10,
        _ => -1,
    };

    /// <summary>Returns whether the unescaped string equals <paramref name="other"/>.</summary>
    public bool Equals(string? other)
    {
        ArgumentNullException.ThrowIfNull(other);
        var rest = Escaped;
        if (!rest.Contains('\\'))
        {
            return rest.SequenceEqual(other);
        }

        foreach (var c in other)
        {
            if (rest.IsEmpty || TakeCharacter(ref rest) != c)
            {
                return false;
            }
        }

        return rest.IsEmpty;
    }

    /// <summary>Returns whether both strings are written identically in JSON. An escaped character differs from the same character without an escape.</summary>
    public bool Equals(JsonString other) => Escaped.SequenceEqual(other.Escaped);

    public override bool Equals(object? obj) => obj switch
    {
        string text => Equals(text),
        JsonString other => Equals(other),
        _ => false,
    };

    public override int GetHashCode()
    {
        var hash = 1;
        for (var rest = Escaped; !rest.IsEmpty;)
        {
            hash = unchecked((hash * 33) + TakeCharacter(ref rest));
        }

        return hash == 0 ? 1 : hash;
    }

    public override string ToString()
    {
        var rest = Escaped;
        var plain = rest.IndexOf('\\');
        if (plain < 0)
        {
            return IsEmpty ? "" : BaseString.Substring(Offset, EscapedLength);
        }

        var text = new StringBuilder(EscapedLength);
        for (; plain >= 0; plain = rest.IndexOf('\\'))
        {
            text.Append(rest[..plain]);
            rest = rest[plain..];
            text.Append(TakeCharacter(ref rest));
        }

        return text.Append(rest).ToString();
    }

    private char TakeCharacter(ref ReadOnlySpan<char> rest)
    {
        var c = rest[0];
        if (c != '\\')
        {
            rest = rest[1..];
            return c;
        }

        var escaped = rest.Length > 1 ? rest[1] : '\0';
        if (escaped == 'u')
        {
            return TakeCode(ref rest);
        }

        var position = Offset + EscapedLength - rest.Length + 1;
        rest = rest[2..];
        return escaped switch
        {
            '"' or '/' or '\\' => escaped,
            'b' => '\b',
            'f' => '\f',
            'n' => '\n',
            'r' => '\r',
            't' => '\t',
            _ => throw new ArgumentException($"Invalid escape sequence '{escaped}' at pos {position}.  String: {BaseString}"),
        };
    }

    private char TakeCode(ref ReadOnlySpan<char> rest)
    {
        var code = 0;
        for (var i = 2; i < 6; i++)
        {
            var digit = i < rest.Length ? ParseHexDigit(rest[i]) : -1;
            if (digit < 0)
            {
                var position = Offset + EscapedLength - rest.Length + i;
                throw new ArgumentException($"Invalid hex character at position {position}.  String: {BaseString}");
            }

            code = (code * 16) + digit;
        }

        rest = rest[6..];
        return (char)code;
    }
}
