using System.Globalization;
using System.Text;
using Quenza.Core.JsonUtil;
using Xunit;

namespace Publisher.Tests.Foundation;

public class JsonWriterTests
{
    private const string Quote = "\"";

    public static TheoryData<Action<JsonFragment>, string> Values => new()
    {
        { json => json.Write(0.1 + 0.2), "0.3" },
        { json => json.Write(1.0), "1" },
        { json => json.Write(1e15), "1E+15" },
        { json => json.Write(0.00001), "1E-05" },
        { json => json.Write(1e-4), "0.0001" },
        { json => json.Write(1e7f), "1E+07" },
        { json => json.Write(0.1f), "0.1" },
        { json => json.Write(double.NegativeInfinity), "-Infinity" },
        { json => json.Write(long.MinValue), "-9223372036854775808" },
        { json => json.Write((string?)null), "null" },
        { json => json.Write("\"\\\b\f\n\r\t"), """ "\"\\\b\f\n\r\t" """.Trim() },
        { json => json.Write("\v\u001f\u007f\u0085/é\ud800"), "\"\\u000B\\u001F\\u007F\\u0085/é\ud800\"" },
    };

    /// <summary>
    /// In each row the last call is the misplaced one, and the calls before it only build up the
    /// nesting that makes it wrong.
    /// </summary>
    public static TheoryData<Action<JsonFragment>, string> MisplacedCalls => new()
    {
        {
            static json =>
            {
                json.ObjectBegin();
                // The object is open but has no key yet, so the number would have no member to
                // belong to.
                json.Write(1);
            },
            "Attempted to write a value when an object key was expected."
        },
        {
            static json =>
            {
                json.ObjectBegin();
                json.ObjectKey("a");
                // The inner object uses up the key "a" as its value and then expects a key of its
                // own. The writer therefore has to track its state for each nesting level;
                // otherwise the key of the outer object would let the next value through.
                json.ObjectBegin();
                json.Write(1);
            },
            "Attempted to write a value when an object key was expected."
        },
        { static json => json.ArrayEnd(), "Attempted to end an array while not in an array." },
        {
            static json =>
            {
                json.ObjectBegin();
                // The message depends on the innermost open container: here it is an object, while
                // the row above has none open at all.
                json.ArrayEnd();
            },
            "Attempted to end an array while inside an object."
        },
        {
            static json =>
            {
                json.ArrayBegin();
                json.ObjectEnd();
            },
            "Attempted to end an object while inside an array."
        },
    };

    [Theory]
    [MemberData(nameof(Values))]
    public void ValuesAreWrittenIndependentlyOfTheCulture(Action<JsonFragment> write, string expected)
    {
        var originalCulture = CultureInfo.CurrentCulture;
        // German uses a decimal comma, and the sign is replaced by a word, so a writer that used
        // the current culture would give "0,3" and "minus9223372036854775808". The constructor
        // returns a culture that can be modified, unlike the read-only ones from
        // CultureInfo.GetCultureInfo.
        CultureInfo.CurrentCulture = new CultureInfo("de-DE") { NumberFormat = { NegativeSign = "minus" } };
        try
        {
            var json = new JsonFragment();
            // The delegate formats its number only now, after the culture has been changed.
            write(json);
            Assert.Equal(expected, json.ToString());
        }
        finally
        {
            // The culture belongs to the thread, so it is restored even after a failed assertion;
            // otherwise later tests on this thread would inherit it.
            CultureInfo.CurrentCulture = originalCulture;
        }
    }

    /// <summary>
    /// Both rows make the same calls. The compact form has no white space. The indented form puts
    /// members and elements on their own lines with one tab for each level, and no space after a
    /// colon. An empty object still gets its inner line, so 'c' contains a line with only two tabs.
    /// </summary>
    [Theory]
    [InlineData(false, "{'a':1,'b':[true,null],'c':{}}")]
    [InlineData(true, "{\n\t'a':1,\n\t'b':[\n\t\ttrue,\n\t\tnull\n\t],\n\t'c':{\n\t\t\n\t}\n}")]
    public void SeparatorsAreWrittenAutomatically(bool isIndented, string expected)
    {
        var json = new JsonFragment(isIndented);
        json.ObjectBegin();
        // Put writes the key and its value together, while ObjectKey leaves the value to the next
        // call. Both must produce the same commas and colons.
        json.Put("a", 1);
        json.ObjectKey("b");
        json.ArrayBegin();
        json.Write(true);
        // The cast names the string overload, because Write also accepts a fragment.
        json.Write((string?)null);
        json.ArrayEnd();
        json.ObjectKey("c");
        json.ObjectBegin();
        json.ObjectEnd();
        json.ObjectEnd();
        Assert.Equal(ToDoubleQuotes(expected), json.ToString());
    }

    [Fact]
    public void FragmentsWithTheSameTextAreEqual()
    {
        var fragment = new JsonFragment();
        fragment.ArrayBegin();
        fragment.Write(1);
        fragment.ArrayEnd();
        var parsedFragment = new JsonFragment("[1]");
        // Equality has to depend on the text and not on how it came about: one fragment was built
        // by calls, the other parsed. Equal fragments also need equal hash codes, or they could
        // not be found as keys of a dictionary.
        Assert.Equal(fragment, parsedFragment);
        Assert.Equal(fragment.GetHashCode(), parsedFragment.GetHashCode());
    }

    /// <summary>An empty fragment adds nothing to an object, but is null as the value of a member.</summary>
    [Fact]
    public void FragmentsCanBeNested()
    {
        // A fragment may be a bare list of members without braces, which makes sense only inside
        // an object. Its white space is dropped, giving 'a':1,'b':[2].
        var members = new JsonFragment(ToDoubleQuotes("'a' : 1 , 'b' : [ 2 ]"));
        var json = new JsonFragment();
        json.ObjectBegin();
        json.Write(new JsonFragment());
        // The object expects a key here, so a number would throw. This fragment is accepted
        // because it brings its own keys.
        json.Write(members);
        // Blank text and an empty StringBuilder count as empty too. They must not leave a comma
        // behind, or two commas would stand before 'c'.
        json.WriteSerialized("  ");
        json.WriteSerialized(new StringBuilder());
        json.Put("c", new JsonFragment("true"));
        json.PutSerialized("d", " [ 1, 2 ] ");
        // The key is already written at this point, so adding nothing would leave 'e' without a
        // value and make the JSON invalid. The same holds for the empty string below.
        json.Put("e", new JsonFragment());
        json.PutSerialized("f", "");
        json.ObjectEnd();
        Assert.Equal(ToDoubleQuotes("{'a':1,'b':[2],'c':true,'d':[1,2],'e':null,'f':null}"), json.ToString());
    }

    [Theory]
    [MemberData(nameof(MisplacedCalls))]
    public void AMisplacedCallThrows(Action<JsonFragment> makeCalls, string expectedMessage)
    {
        // Assert.Throws accepts only this exact exception type, not a derived one. Every row
        // starts with a new fragment, so no nesting is left over from another row.
        var error = Assert.Throws<InvalidOperationException>(() => makeCalls(new JsonFragment()));
        Assert.Equal(expectedMessage, error.Message);
    }

    [Fact]
    public void AnObjectKeyCannotBeNull() => Assert.Throws<ArgumentNullException>(static () => new JsonFragment().ObjectKey(null!));

    /// <param name="text">The JSON text with single quotes instead of double quotes.</param>
    /// <param name="message">The expected message, where {0} stands for the JSON text.</param>
    [Theory]
    [InlineData("'a'}", "Serialized JSON string will unexpectedly terminate an object at index 3.  String: {0}")]
    [InlineData("1 true", "Unexpected token in serialized JSON string at index 2.  String: {0}")]
    [InlineData("nul", "Unexpected token in serialized JSON string at index 0.  String: {0}")]
    [InlineData("[1,]", "Serialized JSON string will unexpectedly terminate an array at index 3.  String: {0}")]
    [InlineData("[1 2]", "Unexpected number start 2 in serialized json string at index 3.  String: {0}")]
    [InlineData("1,", "Ending comma in serialized JSON string.  String: {0}")]
    [InlineData("[,1]", "Unexpected comma in serialized JSON string at index 1.  String: {0}")]
    [InlineData("'a' 'b'", "Unexpected string start in serialized json string at index 4.  String: {0}")]
    [InlineData("['a':1]", "Unexpected colon not after a string terminator for an object key at index 4.  String: {0}")]
    [InlineData("1[", "Unexpected character [ in serialized JSON string at index 1.  String: {0}")]
    [InlineData("1 [", "Unexpected array start in serialized JSON string at index 2.  String: {0}")]
    [InlineData("1 {", "Unexpected object start in serialized JSON string at index 2.  String: {0}")]
    [InlineData("?", "Unexpected character '?' in serialized JSON string at index 0.  String: {0}")]
    [InlineData("1-2", "Serialized json string has - not at beginning or immediately after exponent at index 1.  String: {0}")]
    [InlineData("1.2.3", "Serialized json string has an unexpected decimal at index 3.  String: {0}")]
    [InlineData("1e2e3", "Serialized JSON string has a number with multiple exponents at index 3.  String: {0}")]
    [InlineData("'a\tb'", "Unescaped control character 9 found in JSON string at index 2.  String: {0}")]
    [InlineData("'\\x'", "Unexpected escape sequence \\x in JSON string at index 1.  String: {0}")]
    [InlineData("'\\u12g4'", "Unexpected character g where hex digit expected in serialized JSON string at index 5.  String: {0}")]
    [InlineData("'\\u12'", "Unexpected end of string where hex digit is expected in serialized JSON string at index 2.  String: {0}")]
    [InlineData("'open\\'", "String unterminated in serialized JSON string.  String: {0}")]
    public void InvalidSerializedJsonIsRejectedWithItsError(string text, string message)
    {
        text = ToDoubleQuotes(text);
        var error = Assert.Throws<ArgumentException>(() => new JsonFragment(text));
        // The whole message is compared, so it must not carry the parameter name that
        // ArgumentException appends when it is given one.
        Assert.Equal(message.Replace("{0}", text, StringComparison.Ordinal), error.Message);
    }

    [Theory]
    [InlineData("[-0.5e+3, 1E5 ,'\\\\\\'\\u00e9' , { } ]", "[-0.5e+3,1E5,'\\\\\\'\\u00e9',{}]")]
    // The check accepts an object without keys.
    [InlineData("{1}", "{1}")]
    public void ValidSerializedJsonLosesOnlyItsWhiteSpace(string text, string expected) =>
        Assert.Equal(ToDoubleQuotes(expected), new JsonFragment(ToDoubleQuotes(text)).ToString());

    /// <summary>
    /// Single quotes keep the samples readable in C# attributes. Every one is replaced, so a sample
    /// cannot contain an apostrophe, and \' turns into an escaped double quote.
    /// </summary>
    private static string ToDoubleQuotes(string text) => text.Replace("'", Quote, StringComparison.Ordinal);
}
