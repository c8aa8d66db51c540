/*
 * Checks JsonReader, which moves forward through a JSON text. The caller either asks for one
 * expected token or value at a time, or lets ReadObject build the whole tree and IgnoreObject skip
 * it. A reader cannot be rewound, so the tests create a new one for each pass over a text. Syntax
 * errors throw a ParseException with a location, but invalid escape sequences surface later, when
 * the string is used. The number tests share AssertReads.
 */
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public class JsonReaderTests
{
    /// <summary>
    /// Both ends of the int range are accepted and 2147483648, one above it, is not. In " 0," the
    /// comma ends the number and is left unread, so it is no error.
    /// </summary>
    [Theory]
    [InlineData("2147483647", 2147483647)]
    [InlineData("-2147483648", -2147483648)]
    [InlineData(" 0,", 0)]
    [InlineData("null", null)]
    [InlineData("2147483648", "The number exceeds the range of int type")]
    [InlineData("99999999999999999999", "The number exceeds the range of int type")]
    [InlineData("1.5", "Unexpected character after int number")]
    [InlineData("007", "Leading 0 is detected while parsing an int value")]
    [InlineData("-", "Unexpected end of json after the '-' sign")]
    [InlineData("-x", "ParseInt failed. Invalid char 'x' immediately after a sign char")]
    [InlineData("true", "Unexpected token 'True' expected 'Null, Number'")]
    [InlineData("  ", "Cannot get token")]
    public void IntegersAreReadExactlyOrRejected(string text, object? expected) =>
        AssertReads(expected, () => new JsonReader(text).ReadInt());

    /// <summary>
    /// The largest long has 19 digits, more than a double can hold exactly, so these cases would
    /// fail if the digits were collected in a double.
    /// </summary>
    [Theory]
    [InlineData("9223372036854775807", 9223372036854775807)]
    [InlineData("-9223372036854775808", -9223372036854775808)]
    [InlineData("9223372036854775808", "The number exceeds the range of long type")]
    [InlineData("01", "Leading 0 is detected while parsing a long value")]
    public void LongsAreReadExactlyOrRejected(string text, object expected) => AssertReads(expected, () => new JsonReader(text).ReadLong());

    /// <summary>
    /// The digits are read as a whole number, which is then multiplied by a power of ten. The result can therefore have a rounding error:
    /// "0.3" becomes 3 * 0.1, which is slightly more than 0.3.
    /// </summary>
    [Theory]
    [InlineData("1e127", 1e127)]
    [InlineData("1.5e-3", 15 * 1e-4)]
    [InlineData("0.3", 3 * 0.1)]
    [InlineData("-12345678901.5", -12345678901.5)]
    [InlineData("1e-99999999999", 0.0)]
    [InlineData("2e", 2.0)]
    [InlineData("2e-", 2.0)]
    [InlineData("-0,", 0.0)]
    [InlineData("0e5", "Leading 0 is detected while parsing a number")]
    [InlineData("1.5x", "Unexpected character after number")]
    public void FractionsAreReadDigitByDigit(string text, object expected) =>
        AssertReads(expected, () => new JsonReader(text).ReadDouble());

    [Fact]
    public void AnObjectCanBeReadKeyByKey()
    {
        // The reader also accepts the missing comma before "size". \u0061 is an "a".
        var reader = new JsonReader("""{"skip":[{"deep":[1,"]",{}]},null] "size":3,"n\u0061me":"a\"\u00e9\n","flag":false,"none":null}""");
        // The object must be entered first. After that, ReadKey alternates with a call that
        // consumes the value.
        Assert.True(reader.ReadObjectStart());

        int? size = null;
        string? name = null;
        bool? flag = null;
        while (reader.ReadKey() is { } key)
        {
            if (key == "size")
            {
                size = reader.ReadInt();
            }
            else if (key == "name")
            {
                name = reader.ReadString()!.Value.ToString();
            }
            else if (key == "flag")
            {
                flag = reader.ReadBool();
            }
            else
            {
                // Unknown values have to be consumed as well, or the next ReadKey would start
                // inside them. The value of "skip" contains the text "]", which must not be taken
                // for the end of the array.
                reader.IgnoreObject();
            }
        }

        Assert.Equal(3, size);
        Assert.Equal("a\"é\n", name);
        // A null would also fail here, so this shows that the flag was really read.
        Assert.False(flag);
    }

    [Fact]
    public void AStringCanBeComparedWithoutConvertingIt()
    {
        var text = new JsonReader("""  "a\"\u00e9\n"  """).ReadString()!.Value;
        // The eleven characters between the quotes stand for four: a, a quote, é and a line break.
        Assert.Equal(4, text.Length);
        Assert.True(text == "a\"é\n");
    }

    [Fact]
    public void ReadObjectReturnsNestedCollections()
    {
        var tree = new JsonReader("""{"b":1,"a":[true,null,"x",{}],"b":[]}""").ReadObject();
        // The second "b" replaces the value of the first but keeps its position, so "b" is still
        // printed before "a".
        Assert.Equal("{ b = [  ], a = [ True, null, x, {  } ] }", CollectionsUtil.GetContentsAsString((Dictionary<string, object?>)tree!));
        // Whole numbers become double here, whereas Json.Deserialize returns them as long.
        Assert.IsType<double>(new JsonReader("1").ReadObject());
    }

    [Theory]
    [InlineData("[1,]", "Unexpected token: ArrayEnd")]
    [InlineData("{\"a\":1,}", "Unexpected token 'ObjectEnd' expected 'Text'")]
    [InlineData("{\"a\" 1}", "Unexpected token 'Number' expected 'Colon'")]
    [InlineData("[nill]", "Unexpected string when null expected at '1'")]
    [InlineData("[tru", "Unexpected string when bool expected at '1'")]
    [InlineData("\"open\\\"", "Unbalanced input string")]
    [InlineData("\"", "Dummy input string")]
    [InlineData("[", "Cannot peek token")]
    public void MalformedJsonIsRejected(string text, string message)
    {
        // In the case with the escaped quote, that quote belongs to the string, which therefore
        // never ends. The '1' in two of the messages is the zero-based position of the bad token,
        // right after the bracket.
        Assert.Equal(message, Assert.Throws<ParseException>(() => new JsonReader(text).ReadObject()).Message);
        // Skipping must be as strict as reading and report the same message.
        Assert.Equal(message, Assert.Throws<ParseException>(() => new JsonReader(text).IgnoreObject()).Message);
    }

    /// <summary>
    /// 256 levels are the most that is accepted. The case with a million levels shows that the
    /// depth is checked during reading, before deep recursion could exhaust the stack.
    /// </summary>
    [Theory]
    [InlineData(256, true)]
    [InlineData(257, false)]
    [InlineData(1_000_000, false)]
    public void TheNestingDepthIsLimited(int depth, bool isAccepted)
    {
        var json = new string('[', depth) + new string(']', depth);
        var readError = Record.Exception(() => new JsonReader(json).ReadObject());
        var ignoreError = Record.Exception(() => new JsonReader(json).IgnoreObject());
        // A null type stands for no exception at all.
        var expectedErrorType = isAccepted ? null : typeof(ParseException);
        Assert.Equal(expectedErrorType, readError?.GetType());
        Assert.Equal(expectedErrorType, ignoreError?.GetType());
        // Json.Deserialize has the same limit, but returns null instead of throwing.
        Assert.Equal(isAccepted, Json.Deserialize(json) != null);
    }

    [Fact]
    public void SiblingsDoNotCountTowardsTheNestingDepth()
    {
        // The number is above the limit of 256, so a depth counter that is not lowered when an
        // object or array closes would reject this text. The real depth is three.
        const int SiblingCount = 300;
        var text = $"[{string.Join(',', Enumerable.Repeat("""{"unknown":[1]}""", SiblingCount))}]";
        // The check is that no exception is thrown.
        new JsonReader(text).IgnoreObject();
        Assert.Equal(SiblingCount, ((List<object?>)new JsonReader(text).ReadObject()!).Count);
    }

    /// <summary>The location consists of the zero-based column and line, and the text with a "^" at the error.</summary>
    [Fact]
    public void AnErrorContainsItsLocation()
    {
        var error = Assert.Throws<ParseException>(() => new JsonReader("{\n\t\"a\": 1,\n\t\"b\": tru }").ReadObject());
        // In the last line, the tab is column 0 and the "t" is column 6. Column 7 is thus the
        // place right after the "t", where the "^" stands. Each line break and tab is shown as a
        // space.
        Assert.Equal("(7,2) {  \"a\": 1,  \"b\": t^ru }", error.Location.ToString());
        Assert.Equal("t", error.LastToken);
    }

    [Fact]
    public void AnInvalidEscapeSequenceIsReportedWhenTheStringIsUsed()
    {
        const string Text = """["\q","\u00g0"]""";
        // Reading the list succeeds despite both invalid escapes, because strings are not decoded
        // yet.
        var strings = JsonReaderUtils.ParseList(new JsonReader(Text), static reader => reader.ReadString()!.Value)!;

        var escapeError = Assert.Throws<ArgumentException>(() => strings[0].ToString());
        // Positions count from the start of the whole JSON text, not of the string: the "q" has
        // index 3 and the "g" below has index 11.
        Assert.Equal($"Invalid escape sequence 'q' at pos 3.  String: {Text}", escapeError.Message);

        // Asking for the length also decodes the string, so it can throw just like ToString.
        var hexadecimalError = Assert.Throws<ArgumentException>(() => strings[1].Length);
        Assert.Equal($"Invalid hex character at position 11.  String: {Text}", hexadecimalError.Message);
    }

    /// <param name="expected">The value, or the message of the expected error if it is a string.</param>
    private static void AssertReads<T>(object? expected, Func<T> read)
    {
        // Since a string always means an error, this helper cannot check methods that return text.
        if (expected is string errorMessage)
        {
            Assert.Equal(errorMessage, Assert.Throws<ParseException>(() => read()).Message);
        }
        else
        {
            // No tolerance is given, so a double must match exactly, including its rounding error.
            Assert.Equal(expected, read());
        }
    }
}
