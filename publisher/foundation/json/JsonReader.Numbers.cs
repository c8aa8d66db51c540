using System.Globalization;

namespace Quenza.Core.JsonUtil;

/// <content>Parses numbers.</content>
public partial class JsonReader
{
    private const int MinTableExponent = -128;
    private const int MaxTableExponent = 127;

    // Larger than any exponent of a double, but small enough that sums of exponents cannot overflow.
    private const int MaxExponent = 1_000_000;

    private static readonly bool[] IsTokenDelimiter = CreateDelimiterTable("{}[],:\"");
    private static readonly bool[] IsDelimiterAfterZero = CreateDelimiterTable("}],");

    private static readonly double[] PowersOfTen = [.. Enumerable.Range(MinTableExponent, TableSize).Select(ParsePowerOfTen)];

    private static bool[] CreateDelimiterTable(string delimiters) =>
        [.. Enumerable.Range(0, TableSize).Select(c => char.IsWhiteSpace((char)c) || delimiters.Contains((char)c))];

    private static double ParsePowerOfTen(int exponent)
    {
        var numberText = string.Create(CultureInfo.InvariantCulture, $"1E{exponent}");
        return double.Parse(numberText, CultureInfo.InvariantCulture);
    }

    private static double GetPowerOfTen(int exponent)
    {
        var isInTable = exponent is >= MinTableExponent and <= MaxTableExponent;
        return isInTable ? PowersOfTen[exponent - MinTableExponent] : Math.Pow(10, exponent);
    }

    /// <summary>Parses an integer. Throws a <see cref="ParseException"/> if it is out of range.</summary>
    /// <param name="minValue">The minimum value of the type.</param>
    private long ParseInteger(long minValue, string typeName)
    {
        var isInt = minValue == int.MinValue;
        var isNegative = ReadSign(isInt ? "ParseInt failed. " : "ParseLong failed. ");
        if (TryReadLeadingZero())
        {
            if (!IsAtEndOfZero())
            {
                throw CreateParseError($"Leading 0 is detected while parsing {(isInt ? "an int" : "a long")} value");
            }

            return 0;
        }

        // Accumulates a negative number, because the minimum value has no positive counterpart.
        var value = 0L;
        for (; _position < _json.Length && char.IsAsciiDigit(_json[_position]); _position++)
        {
            var digit = _json[_position] - '0';
            var exceedsRange = value < (minValue + digit) / 10;
            if (exceedsRange)
            {
                throw CreateParseError($"The number exceeds the range of {typeName} type");
            }

            value = (value * 10) - digit;
        }

        if (_position < _json.Length && !IsTokenDelimiter[_json[_position]])
        {
            throw CreateParseError($"Unexpected character after {typeName} number");
        }

        if (isNegative)
        {
            return value;
        }

        // The minimum value itself is only valid with a minus sign.
        if (value == minValue)
        {
            throw CreateParseError($"The number exceeds the range of {typeName} type");
        }

        return -value;
    }

    private double ParseDouble()
    {
        var isNegative = ReadSign(errorPrefix: "");
        double value = 0;
        if (TryReadLeadingZero())
        {
            if (IsAtEndOfZero())
            {
                return 0;
            }

            if (_json[_position] != '.')
            {
                throw CreateParseError("Leading 0 is detected while parsing a number");
            }
        }
        else
        {
            AppendDigits(ref value);
            if (_position == _json.Length || IsTokenDelimiter[_json[_position]])
            {
                return isNegative ? -value : value;
            }
        }

        var exponent = 0;
        if (TryConsume('.'))
        {
            // Each digit after the point reduces the exponent by one, because the value contains the digits as a whole number.
            exponent = -AppendDigits(ref value);
        }

        if (TryConsume('e') || TryConsume('E'))
        {
            exponent += ReadExponent();
        }

        if (_position < _json.Length && !IsTokenDelimiter[_json[_position]])
        {
            throw CreateParseError("Unexpected character after number");
        }

        value *= GetPowerOfTen(exponent);
        return isNegative ? -value : value;
    }

    /// <summary>
    /// Returns whether the number starts with a minus sign, and skips the sign. Throws a <see cref="ParseException"/> if no digit follows
    /// it.
    /// </summary>
    /// <remarks>First moves back to the start of the number, because <see cref="Next"/> has already read its first character.</remarks>
    private bool ReadSign(string errorPrefix)
    {
        _position = _tokenPosition;
        if (!TryConsume('-'))
        {
            return false;
        }

        if (_position == _json.Length)
        {
            throw CreateParseError("Unexpected end of json after the '-' sign");
        }

        if (!char.IsAsciiDigit(_json[_position]))
        {
            throw CreateParseError($"{errorPrefix}Invalid char '{_json[_position]}' immediately after a sign char");
        }

        return true;
    }

    private bool TryReadLeadingZero() => TryConsume('0');

    private bool IsAtEndOfZero() => _position == _json.Length || IsDelimiterAfterZero[_json[_position]];

    private bool TryConsume(char expected)
    {
        if (_position == _json.Length || _json[_position] != expected)
        {
            return false;
        }

        _position++;
        return true;
    }

    /// <summary>Reads the next digits and appends them to <paramref name="value"/>. Returns how many digits were read.</summary>
    private int AppendDigits(ref double value)
    {
        var start = _position;
        for (; _position < _json.Length && char.IsAsciiDigit(_json[_position]); _position++)
        {
            value = (value * 10) + (_json[_position] - '0');
        }

        return _position - start;
    }

    /// <summary>Reads the exponent after an "e". An exponent without digits is 0.</summary>
    private int ReadExponent()
    {
        var isNegative = TryConsume('-');
        TryConsume('+');

        // A double cannot overflow, however many digits the exponent has.
        double absoluteExponent = 0;
        AppendDigits(ref absoluteExponent);
        var exponent = (int)Math.Min(absoluteExponent, MaxExponent);
        return isNegative ? -exponent : exponent;
    }
}
