using System.Text;

namespace Quenza.Core.JsonUtil;

/// <summary>A string in JSON text, stored as its position in that text.</summary>
/// <remarks>
/// Escapes are resolved only when the string is converted, measured, hashed or compared. An invalid escape throws at that point.
/// </remarks>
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

    /// <summary>The length of the string in characters, after its escape sequences have been resolved.</summary>
    public int Length
    {
        get
        {
            var length = 0;
            for (var remaining = EscapedText; !remaining.IsEmpty; length++)
            {
                ReadCharacter(ref remaining);
            }

            return length;
        }
    }

    private ReadOnlySpan<char> EscapedText => BaseString.AsSpan(Offset, EscapedLength);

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
    /// <exception cref="ArgumentNullException"><paramref name="other"/> is null.</exception>
    public bool Equals(string? other)
    {
        ArgumentNullException.ThrowIfNull(other);
        var remaining = EscapedText;
        if (!remaining.Contains('\\'))
        {
            return remaining.SequenceEqual(other);
        }

        foreach (var c in other)
        {
            if (remaining.IsEmpty || ReadCharacter(ref remaining) != c)
            {
                return false;
            }
        }

        return remaining.IsEmpty;
    }

    /// <summary>
    /// Returns whether both strings are written identically in JSON. An escaped character is not equal to the same character without an
    /// escape.
    /// </summary>
    public bool Equals(JsonString other) => EscapedText.SequenceEqual(other.EscapedText);

    public override bool Equals(object? obj) => obj switch
    {
        string text => Equals(text),
        JsonString other => Equals(other),
        _ => false,
    };

    public override int GetHashCode()
    {
        var hash = 1;
        for (var remaining = EscapedText; !remaining.IsEmpty;)
        {
            hash = unchecked((hash * 33) + ReadCharacter(ref remaining));
        }

        // A hash code is never 0, so that callers can use 0 for "not computed yet".
        return hash == 0 ? 1 : hash;
    }

    public override string ToString()
    {
        var remaining = EscapedText;
        var escapeIndex = remaining.IndexOf('\\');
        if (escapeIndex < 0)
        {
            return IsEmpty ? "" : BaseString.Substring(Offset, EscapedLength);
        }

        var unescapedText = new StringBuilder(EscapedLength);
        for (; escapeIndex >= 0; escapeIndex = remaining.IndexOf('\\'))
        {
            unescapedText.Append(remaining[..escapeIndex]);
            remaining = remaining[escapeIndex..];
            unescapedText.Append(ReadCharacter(ref remaining));
        }

        return unescapedText.Append(remaining).ToString();
    }

    private char ReadCharacter(ref ReadOnlySpan<char> remaining)
    {
        var c = remaining[0];
        if (c != '\\')
        {
            remaining = remaining[1..];
            return c;
        }

        var escaped = remaining.Length > 1 ? remaining[1] : '\0';
        if (escaped == 'u')
        {
            return ReadUnicodeEscape(ref remaining);
        }

        var position = Offset + EscapedLength - remaining.Length + 1;
        var unescaped = escaped switch
        {
            '"' or '/' or '\\' => escaped,
            'b' => '\b',
            'f' => '\f',
            'n' => '\n',
            'r' => '\r',
            't' => '\t',
            _ => throw new ArgumentException($"Invalid escape sequence '{escaped}' at pos {position}.  String: {BaseString}"),
        };
        remaining = remaining[2..];
        return unescaped;
    }

    private char ReadUnicodeEscape(ref ReadOnlySpan<char> remaining)
    {
        // An escape consists of "\u" and four hexadecimal digits.
        const int PrefixLength = 2;
        const int EscapeLength = 6;
        var characterCode = 0;
        for (var i = PrefixLength; i < EscapeLength; i++)
        {
            var digit = i < remaining.Length ? ParseHexDigit(remaining[i]) : -1;
            if (digit < 0)
            {
                var position = Offset + EscapedLength - remaining.Length + i;
                throw new ArgumentException($"Invalid hex character at position {position}.  String: {BaseString}");
            }

            characterCode = (characterCode * 16) + digit;
        }

        remaining = remaining[EscapeLength..];
        return (char)characterCode;
    }
}
