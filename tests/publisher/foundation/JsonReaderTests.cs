using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public class JsonReaderTests
{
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
        CheckResult(expected, () => new JsonReader(text).ReadInt());

    [Theory]
    [InlineData("9223372036854775807", 9223372036854775807)]
    [InlineData("-9223372036854775808", -9223372036854775808)]
    [InlineData("9223372036854775808", "The number exceeds the range of long type")]
    [InlineData("01", "Leading 0 is detected while parsing a long value")]
    public void LongsAreReadExactlyOrRejected(string text, object expected) => CheckResult(expected, () => new JsonReader(text).ReadLong());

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
        CheckResult(expected, () => new JsonReader(text).ReadDouble());

    [Fact]
    public void AnObjectCanBeReadKeyByKey()
    {
        var reader = new JsonReader("""{"skip":[{"deep":[1,"]",{}]},null] "size":3,"n\u0061me":"a\"\u00e9\n","flag":false,"none":null}""");
        var values = new List<object?>();
        Assert.True(reader.ReadObjectStart());

        while (reader.ReadKey() is { } key)
        {
            if (key == "size")
            {
                values.Add(reader.ReadInt());
            }
            else if (key == "name")
            {
                var text = reader.ReadString()!.Value;
                values.AddRange(text.ToString(), text.Length, text == "a\"é\n");
            }
            else if (key == "flag")
            {
                values.Add(reader.ReadBool());
            }
            else
            {
                reader.IgnoreObject();
            }
        }

        Assert.Equal([3, "a\"é\n", 4, true, false], values);
    }

    [Fact]
    public void ReadObjectReturnsNestedCollections()
    {
        var tree = new JsonReader("""{"b":1,"a":[true,null,"x",{}],"b":[]}""").ReadObject();
        Assert.Equal("{ b = [  ], a = [ True, null, x, {  } ] }", CollectionsUtil.GetContentsAsString((Dictionary<string, object?>)tree!));
        Assert.IsType<double>(new JsonReader("1").ReadObject());
    }

    [Theory]
    [InlineData("[1,]", "Unexpected token: ArrayEnd")]
    [InlineData("{\"a\":1,}", "Unexpected token 'ObjectEnd' expected 'Text'")]
    [InlineData("{\"a\" 1}", "Unexpected token 'Number' expected 'Colon'")]
    [InlineData("[nill]", "Unexpected string when null expected at '1'")]
    [InlineData("\"open\\\"", "Unbalanced input string")]
    [InlineData("\"", "Dummy input string")]
    [InlineData("[", "Cannot peek token")]
    public void MalformedJsonIsRejected(string text, string message)
    {
        Assert.Equal(message, Assert.Throws<ParseException>(() => new JsonReader(text).ReadObject()).Message);
        Assert.Equal(message, Assert.Throws<ParseException>(() => new JsonReader(text).IgnoreObject()).Message);
    }

    [Theory]
    [InlineData(256, true)]
    [InlineData(257, false)]
    [InlineData(1_000_000, false)]
    public void TheNestingDepthIsLimited(int depth, bool isRead)
    {
        var text = new string('[', depth) + new string(']', depth);
        foreach (var read in new Action<JsonReader>[] { reader => reader.ReadObject(), reader => reader.IgnoreObject() })
        {
            Assert.Equal(isRead, Record.Exception(() => read(new JsonReader(text))) is not ParseException);
        }

        Assert.Equal(isRead, Json.Deserialize(text) != null);
    }

    [Fact]
    public void SiblingsDoNotCountTowardsTheNestingDepth()
    {
        var text = $"[{string.Join(',', Enumerable.Repeat("""{"unknown":[1]}""", 300))}]";
        new JsonReader(text).IgnoreObject();
        Assert.Equal(300, ((List<object?>)new JsonReader(text).ReadObject()!).Count);
    }

    [Fact]
    public void AnErrorContainsItsLocation()
    {
        var error = Assert.Throws<ParseException>(() => new JsonReader("{\n\t\"a\": 1,\n\t\"b\": tru }").ReadObject());
        Assert.Equal("(7,2) {  \"a\": 1,  \"b\": t^ru }", error.Location.ToString());
        Assert.Equal("t", error.LastToken);
    }

    [Fact]
    public void AnInvalidEscapeSequenceIsReportedWhenTheStringIsUsed()
    {
        const string Text = """["\q","\u00g0"]""";
        var strings = JsonReaderUtils.ParseList(new JsonReader(Text), reader => reader.ReadString()!.Value)!;
        var characterError = Assert.Throws<ArgumentException>(() => strings[0].ToString());
        var hexError = Assert.Throws<ArgumentException>(() => strings[1].Length);
        Assert.Equal($"Invalid escape sequence 'q' at pos 3.  String: {Text}", characterError.Message);
        Assert.Equal($"Invalid hex character at position 11.  String: {Text}", hexError.Message);
    }

    private static void CheckResult<T>(object? expected, Func<T> read)
    {
        if (expected is string message)
        {
            Assert.Equal(message, Assert.Throws<ParseException>(() => read()).Message);
        }
        else
        {
            Assert.Equal(expected, read());
        }
    }
}
