/*
 * Checks the Json class, which writes values as compact ASCII and reads text into dictionaries,
 * lists and plain values, and two helpers built around JSON. Json.Deserialize answers malformed
 * text with null, while JsonReader throws. JsonToStringWrapper gives an indented form.
 * JsonPatchOperationUtil parses a list of patch operations and writes it back, which the tests use
 * to compare a round trip as text.
 */
using Quenza.Core.JsonUtil;
using Xunit;

namespace Publisher.Tests.Foundation;

public class JsonTests
{
    /// <summary>
    /// 0.1 + 0.2 is slightly more than 0.3 but is written as 0.3, so a double can lose its last
    /// digits. Integers keep all digits, a decimal keeps its trailing zero, and NaN becomes null
    /// because JSON has no notation for it. Some expected texts are trimmed because a raw string
    /// literal on one line cannot begin or end with a quote of its own.
    /// </summary>
    public static TheoryData<object?, string> Values => new()
    {
        { new Dictionary<string, object?> { ["b"] = 1, ["a"] = new object?[] { true, null, "x" } }, """{"b":1,"a":[true,null,"x"]}""" },
        { "\"\\\b\f\n\r\t\u0001/é\ud83c\udf3e\u007f", """ "\"\\\b\f\n\r\t\u0001/\u00e9\ud83c\udf3e\u007f" """.Trim() },

        // An emoji consists of two characters. If only the first is left, it is replaced.
        { "cut \ud83c\udf3e\ud83c", """ "cut \ud83c\udf3e\ufffd" """.Trim() },
        { new Dictionary<string, object?> { ["cut \ud83c"] = 1 }, """{"cut \ufffd":1}""" },
        { new object[] { 12345678901234567, ulong.MaxValue, (byte)7, 1.50m }, "[12345678901234567,18446744073709551615,7,1.50]" },
        { new object[] { 0.1 + 0.2, 1e20, 0.1f, double.NaN }, "[0.3,1E+20,0.1,null]" },
        { new object[] { DayOfWeek.Monday, new Uri("http://a/") }, """["Monday","http://a/"]""" },
    };

    [Theory]
    [MemberData(nameof(Values))]
    public void ValuesAreSerializedAsCompactAscii(object? value, string expected) => Assert.Equal(expected, Json.Serialize(value));

    [Fact]
    public void JsonIsDeserializedToNestedCollections()
    {
        // 9007199254740993 is 2^53 + 1, which a double cannot represent, so it proves that whole
        // numbers are read as long. 1e2 has an exponent and becomes the double 100.
        const string Text = """{"b":[1,-0.5,9007199254740993,1e2,true,false,null],"a":"\u00e9\ud83d\/","b2":"","c":{}}""";
        var members = Assert.IsType<Dictionary<string, object?>>(Json.Deserialize($" {Text}\n"));
        // The keys keep the order of the text and are not sorted.
        Assert.Equal(["b", "a", "b2", "c"], members.Keys);
        Assert.Equal([1L, -0.5, 9007199254740993L, 100.0, true, false, null], (List<object?>)members["b"]!);
        // Half of an emoji is kept when reading, although Serialize would replace it. The escaped
        // slash becomes a plain one.
        Assert.Equal("é\ud83d/", members["a"]);
        Assert.Empty(Assert.IsType<Dictionary<string, object?>>(members["c"]));
    }

    [Fact]
    public void TheLastValueOfADuplicateKeyIsUsed()
    {
        // The values differ in type as well, so nothing of the first one may remain.
        var members = (Dictionary<string, object?>)Json.Deserialize("""{"a":1,"a":"last"}""")!;
        Assert.Equal("last", members["a"]);
    }

    /// <param name="text">The JSON text with single quotes instead of double quotes.</param>
    [Theory]
    [InlineData(null)]
    [InlineData("")]
    [InlineData("{'a':1 'b':2}")]
    [InlineData("{'a':1,}")]
    [InlineData("{a:1}")]
    [InlineData("[1,]")]
    [InlineData("[1] x")]
    [InlineData("[1")]
    [InlineData("[")]
    [InlineData("01")]
    [InlineData("1.")]
    [InlineData("-")]
    [InlineData("NaN")]
    [InlineData("tru")]
    [InlineData("'open")]
    [InlineData("'a\nb'")]
    [InlineData("'\\u12'")]
    [InlineData("'\\u123\0'")]
    [InlineData("'\\")]
    public void MalformedJsonIsDeserializedToNull(string? text) => Assert.Null(Json.Deserialize(text?.Replace('\'', '"')));

    [Fact]
    public void TheToStringWrapperIndentsJson()
    {
        var wrapper = new JsonToStringWrapper(new Dictionary<string, object?> { ["a"] = new[] { 1 } });
        // Nested levels are indented with tabs, and no space follows the colon.
        Assert.Equal("{\n\t\"a\":[\n\t\t1\n\t]\n}", wrapper.ToString());
    }

    /// <summary>The result has the fields in a fixed order and contains no unknown fields.</summary>
    [Theory]
    [InlineData(
        """{"value":{"x":1.0,"y":"é"},"path":"/a","op":"add","unknown":[1]}""",
        """{"op":"add","path":"/a","value":{"x":1,"y":"\u00e9"}}""")]
    [InlineData("""{"path":"/b","op":"remove"}""", """{"op":"remove","path":"/b"}""")]
    [InlineData(
        """{"op":"replace","path":"/c","value":12345678901234567}""", """{"op":"replace","path":"/c","value":1.23456789012346E+16}""")]
    [InlineData("""{"op":"replace","path":"/c","value":null}""", """{"op":"replace","path":"/c","value":null}""")]
    [InlineData("""{"path":"/d","from":"/e","op":"copy"}""", """{"op":"copy","from":"/e","path":"/d"}""")]
    [InlineData("""{"path":"/f","from":null,"op":"move"}""", """{"op":"move","from":null,"path":"/f"}""")]
    [InlineData("""{"op":"test","path":"/g","value":5}""", """{"op":"test","path":"/g","value":5}""")]
    public void PatchOperationsAreReadInAnyFieldOrder(string operation, string expectedOperation)
    {
        // The operation appears twice, so the second copy is parsed correctly only if the first,
        // with its unknown fields, was consumed completely.
        var operations = JsonPatchOperationUtil.Parse($"[{operation},{operation}]");
        // Numbers in a value pass through double and are written with 15 digits, which turns
        // 12345678901234567 into 1.23456789012346E+16. An explicit null in "value" or "from" is
        // kept, while "remove" is written without a value.
        Assert.Equal($"[{expectedOperation},{expectedOperation}]", JsonPatchOperationUtil.ToJson(operations).ToString());
    }

    [Fact]
    public void APatchCanBeNull()
    {
        // The JSON text null gives a null list, not an empty one, and is written back as null
        // below.
        Assert.Null(JsonPatchOperationUtil.Parse("null"));
        Assert.Equal("null", JsonPatchOperationUtil.ToJson(null).ToString());
    }

    /// <summary>The names of operations are in lower case.</summary>
    [Fact]
    public void AnUnknownPatchOperationThrows()
    {
        // The comparison is case-sensitive, so "Add" is not taken for "add". The JSON itself is
        // well-formed, and the error is an InvalidOperationException, not a ParseException.
        var error = Assert.Throws<InvalidOperationException>(() => JsonPatchOperationUtil.Parse("""[{"op":"Add"}]"""));
        Assert.Equal("Unexpected operation type: Add", error.Message);
    }
}
