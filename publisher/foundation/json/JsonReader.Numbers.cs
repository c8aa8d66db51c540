using System.Globalization;

namespace Quenza.Core.JsonUtil;

/// <content>Parses numbers.</content>
public partial class JsonReader
{
    private const int SmallestExponent = -128;
    private const int LargestExponent = 127;

    // Larger than any exponent of a double, but small enough that sums of exponents cannot overflow.
    private const int ExponentLimit = 1_000_000;

    private static readonly bool[] WordBreakLookup = Mark("{}[],:\"");
    private static readonly bool[] NumberBreakLookup = Mark("}],");

    private static readonly double[] ExpLookup = [.. Enumerable.Range(SmallestExponent, TableSize).Select(ParsePowerOfTen)];

    private static bool[] Mark(string breaks) =>
        [.. Enumerable.Range(0, TableSize).Select(c => char.IsWhiteSpace((char)c) || breaks.Contains((char)c))];

    private static double ParsePowerOfTen(int exponent)
    {
        var text = string.Create(CultureInfo.InvariantCulture, $"1E{exponent}");
        return double.Parse(text, CultureInfo.InvariantCulture);
    }

    private static double PowerOfTen(int exponent)
    {
        var isInTable = exponent is >= SmallestExponent and <= LargestExponent;
        return isInTable ? ExpLookup[exponent - SmallestExponent] : Math.Pow(10, exponent);
    }

    /// <summary>Parses an integer. <paramref name="smallest"/> is the minimum value of its type.</summary>
    private long ParseInteger(long smallest, string type)
    {
        var isNegative = TakeSign(smallest == int.MinValue ? "ParseInt failed. " : "ParseLong failed. ");
        if (TakeZero())
        {
            if (!AtNumberBreak())
            {
                var article = type == "int" ? "an" : "a";
                throw Failure($"Leading 0 is detected while parsing {article} {type} value");
            }

            return 0;
        }

        // Accumulates a negative number, because the minimum value has no positive counterpart.
        var value = 0L;
        for (; _position < _string.Length && char.IsAsciiDigit(_string[_position]); _position++)
        {
            var digit = _string[_position] - '0';
            if (value < (smallest + digit) / 10)
            {
                throw Failure($"The number exceeds the range of {type} type");
            }

            value = (value * 10) - digit;
        }

        if (_position < _string.Length && !WordBreakLookup[_string[_position]])
        {
            throw Failure($"Unexpected character after {type} number");
        }

        if (isNegative)
        {
            return value;
        }

        if (value == smallest)
        {
            throw Failure($"The number exceeds the range of {type} type");
        }

        return -value;
    }

    private double ParseDouble()
    {
        var isNegative = TakeSign("");
        double value = 0;
        if (TakeZero())
        {
            if (AtNumberBreak())
            {
                return 0;
            }

            if (_string[_position] != '.')
            {
                throw Failure("Leading 0 is detected while parsing a number");
            }
        }
        else
        {
            TakeDigits(ref value);
            if (_position == _string.Length || WordBreakLookup[_string[_position]])
            {
                return isNegative ? -value : value;
            }
        }

        var exponent = 0;
        if (TakeAny('.', '.'))
        {
            exponent = -TakeDigits(ref value);
        }

        if (TakeAny('e', 'E'))
        {
            exponent += TakeExponent();
        }

        if (_position < _string.Length && !WordBreakLookup[_string[_position]])
        {
            throw Failure("Unexpected character after number");
        }

        value *= PowerOfTen(exponent);
        return isNegative ? -value : value;
    }

    /// <summary>Returns to the first character of the number and reads its sign. Throws if no digit follows a minus sign.</summary>
    private bool TakeSign(string complaint)
    {
        _position = _tokenPosition;
        if (!TakeAny('-', '-'))
        {
            return false;
        }

        if (_position == _string.Length)
        {
            throw Failure("Unexpected end of json after the '-' sign");
        }

        if (!char.IsAsciiDigit(_string[_position]))
        {
            throw Failure($"{complaint}Invalid char '{_string[_position]}' immediately after a sign char");
        }

        return true;
    }

    private bool TakeZero() => TakeAny('0', '0');

    private bool AtNumberBreak() => _position == _string.Length || NumberBreakLookup[_string[_position]];

    private bool TakeAny(char one, char other)
    {
        if (_position == _string.Length || (_string[_position] != one && _string[_position] != other))
        {
            return false;
        }

        _position++;
        return true;
    }

    /// <summary>Appends the following digits to <paramref name="value"/> and returns their number.</summary>
    private int TakeDigits(ref double value)
    {
        var start = _position;
        for (; _position < _string.Length && char.IsAsciiDigit(_string[_position]); _position++)
        {
            value = (value * 10) + (_string[_position] - '0');
        }

        return _position - start;
    }

    /// <summary>Reads an exponent. Throws an <see cref="System.IndexOutOfRangeException"/> if the text ends after the "e".</summary>
    private int TakeExponent()
    {
        var isNegative = _string[_position] == '-';
        if (isNegative)
        {
            _position++;
        }

        if (_string[_position] == '+')
        {
            _position++;
        }

        double digits = 0;
        TakeDigits(ref digits);
        var exponent = (int)Math.Min(digits, ExponentLimit);
        return isNegative ? -exponent : exponent;
    }
}
