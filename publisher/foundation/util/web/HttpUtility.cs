/*
 * Offers static shortcuts for web encoding, in overloads for strings, bytes and writers that
 * funnel into a few core methods. URL encoding ends in the byte method of HttpEncoder.Current, and
 * HTML work goes to the same object, so replacing the encoder changes both. URL decoding goes
 * straight to the platform and ignores that replacement. The string versions of the HTML and
 * JavaScript methods collect their output through WriteToString. ParseQueryString combines HTML
 * and URL decoding, and its result can turn itself back into a query string.
 */
using System.Collections.Specialized;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text;
using SystemHttpUtility = System.Web.HttpUtility;

namespace Quenza.Core.Util;

/// <summary>Encodes and decodes URLs, HTML and JavaScript strings. The default encoding is UTF-8. Null stays null.</summary>
public static class HttpUtility
{
    [return: NotNullIfNotNull(nameof(str))]
    public static string? UrlEncode(string? str) => UrlEncode(str, Encoding.UTF8);

    /// <summary>
    /// The encoding decides which bytes are escaped: with the default encoder, "é" becomes "%c3%a9"
    /// in UTF-8 but "%e9" in Latin-1.
    /// </summary>
    [return: NotNullIfNotNull(nameof(str))]
    public static string? UrlEncode(string? str, Encoding e) => str == null ? null : UrlEncode(e.GetBytes(str));

    [return: NotNullIfNotNull(nameof(bytes))]
    public static string? UrlEncode(byte[]? bytes) => bytes == null ? null : UrlEncode(bytes, 0, bytes.Length);

    /// <summary>
    /// Reading the result as ASCII relies on the current encoder returning only ASCII bytes. Other
    /// bytes would turn into "?".
    /// </summary>
    [return: NotNullIfNotNull(nameof(bytes))]
    public static string? UrlEncode(byte[]? bytes, int offset, int count) =>
        bytes == null ? null : Encoding.ASCII.GetString(UrlEncodeToBytes(bytes, offset, count));

    [return: NotNullIfNotNull(nameof(str))]
    public static byte[]? UrlEncodeToBytes(string? str) => UrlEncodeToBytes(str, Encoding.UTF8);

    [return: NotNullIfNotNull(nameof(str))]
    public static byte[]? UrlEncodeToBytes(string? str, Encoding e) => str == null ? null : UrlEncodeToBytes(e.GetBytes(str));

    [return: NotNullIfNotNull(nameof(bytes))]
    public static byte[]? UrlEncodeToBytes(byte[]? bytes) => bytes == null ? null : UrlEncodeToBytes(bytes, 0, bytes.Length);

    /// <summary>
    /// The null check comes before the encoder call, so the encoder never gets a null array from
    /// here. A replacement encoder must return a non-null array for non-null input, since callers
    /// rely on the promise in the attribute.
    /// </summary>
    [return: NotNullIfNotNull(nameof(bytes))]
    public static byte[]? UrlEncodeToBytes(byte[]? bytes, int offset, int count) =>
        bytes == null ? null : HttpEncoder.Current.UrlEncode(bytes, offset, count)!;

    /// <summary>Encodes like <see cref="UrlEncode(string?)"/>, but uses %u escapes for all non-ASCII characters.</summary>
    [return: NotNullIfNotNull(nameof(str))]
    public static string? UrlEncodeUnicode(string? str) => str == null
        ? null
        : string.Concat(str.Select(static c => char.IsAscii(c) ? UrlEncode(c.ToString()) : $"%u{(int)c:x4}"));

    /// <summary>
    /// ASCII loses nothing here, because UrlEncodeUnicode has already turned the other characters
    /// into %u escapes.
    /// </summary>
    [return: NotNullIfNotNull(nameof(str))]
    public static byte[]? UrlEncodeUnicodeToBytes(string? str) => str == null ? null : Encoding.ASCII.GetBytes(UrlEncodeUnicode(str));

    [return: NotNullIfNotNull(nameof(str))]
    public static string? UrlDecode(string? str) => UrlDecode(str, Encoding.UTF8);

    /// <summary>
    /// The encoding must match the one used to encode, because escaped bytes are turned back into
    /// characters with it.
    /// </summary>
    [return: NotNullIfNotNull(nameof(str))]
    public static string? UrlDecode(string? str, Encoding e) => SystemHttpUtility.UrlDecode(str, e);

    [return: NotNullIfNotNull(nameof(bytes))]
    public static string? UrlDecode(byte[]? bytes, Encoding e) => SystemHttpUtility.UrlDecode(bytes, e);

    [return: NotNullIfNotNull(nameof(bytes))]
    public static string? UrlDecode(byte[]? bytes, int offset, int count, Encoding e) =>
        SystemHttpUtility.UrlDecode(bytes, offset, count, e);

    [return: NotNullIfNotNull(nameof(str))]
    public static byte[]? UrlDecodeToBytes(string? str) => SystemHttpUtility.UrlDecodeToBytes(str);

    [return: NotNullIfNotNull(nameof(str))]
    public static byte[]? UrlDecodeToBytes(string? str, Encoding e) => SystemHttpUtility.UrlDecodeToBytes(str, e);

    [return: NotNullIfNotNull(nameof(bytes))]
    public static byte[]? UrlDecodeToBytes(byte[]? bytes) => SystemHttpUtility.UrlDecodeToBytes(bytes);

    [return: NotNullIfNotNull(nameof(bytes))]
    public static byte[]? UrlDecodeToBytes(byte[]? bytes, int offset, int count) =>
        SystemHttpUtility.UrlDecodeToBytes(bytes, offset, count);

    public static string? UrlPathEncode(string? str) => HttpEncoder.Current.UrlPathEncode(str);

    /// <summary>
    /// WriteToString takes a function with a writer, so the name HtmlEncode selects the overload
    /// below and does not call this method again.
    /// </summary>
    [return: NotNullIfNotNull(nameof(s))]
    public static string? HtmlEncode(string? s) => WriteToString(s, HtmlEncode);

    public static void HtmlEncode(string? s, TextWriter output) => HttpEncoder.Current.HtmlEncode(s, output);

    [return: NotNullIfNotNull(nameof(s))]
    public static string? HtmlAttributeEncode(string? s) => WriteToString(s, HtmlAttributeEncode);

    public static void HtmlAttributeEncode(string? s, TextWriter output) => HttpEncoder.Current.HtmlAttributeEncode(s, output);

    [return: NotNullIfNotNull(nameof(s))]
    public static string? HtmlDecode(string? s) => WriteToString(s, HtmlDecode);

    public static void HtmlDecode(string? s, TextWriter output) => HttpEncoder.Current.HtmlDecode(s, output);

    /// <summary>Escapes text for use in a JavaScript string.</summary>
    [return: NotNullIfNotNull(nameof(value))]
    public static string? JavaScriptStringEncode(string? value) =>
        WriteToString(value, static (text, output) => HttpEncoder.WriteEscaped(text, output, GetJavaScriptEscape));

    /// <param name="addDoubleQuotes">Whether to enclose the result in quotes. Null then becomes an empty string in quotes.</param>
    public static string? JavaScriptStringEncode(string? value, bool addDoubleQuotes) =>
        addDoubleQuotes ? $"\"{JavaScriptStringEncode(value)}\"" : JavaScriptStringEncode(value);

    [return: NotNullIfNotNull(nameof(query))]
    public static NameValueCollection? ParseQueryString(string? query) => ParseQueryString(query, Encoding.UTF8);

    /// <summary>Parses a query string, with or without its leading "?".</summary>
    /// <remarks>Names may repeat. A part without "=" becomes a value without a name, even if it is empty.</remarks>
    [return: NotNullIfNotNull(nameof(query))]
    public static NameValueCollection? ParseQueryString(string? query, Encoding encoding)
    {
        if (query == null)
        {
            return null;
        }

        var values = new QueryCollection();

        // In a link copied from HTML, the parameters are separated by "&amp;" instead of "&".
        var decoded = HtmlDecode(query.StartsWith('?') ? query[1..] : query);
        // Splitting empty text would give one empty part, and so add an empty value without a
        // name. "" and "?" must give an empty collection.
        if (decoded.Length == 0)
        {
            return values;
        }

        // HTML decoding must come before the split, so that "&amp;" separates parameters. URL
        // decoding must come after it, so that an escaped "&" stays in its value: "a=1%262&b=3"
        // gives a as "1&2" and b as "3".
        foreach (var part in decoded.Split('&'))
        {
            // Only the first "=" separates, so "a=b=c" has the name "a" and the value "b=c".
            var equalsIndex = part.IndexOf('=', StringComparison.Ordinal);
            var name = equalsIndex < 0 ? null : UrlDecode(part[..equalsIndex], encoding);
            // Without "=", the index is -1 and the slice starts at 0, so the whole part becomes
            // the value.
            var value = UrlDecode(part[(equalsIndex + 1)..], encoding);
            values.Add(name, value);
        }

        return values;
    }

    private static string? GetJavaScriptEscape(char c) => c switch
    {
        '\b' => "\\b",
        '\t' => "\\t",
        '\n' => "\\n",
        '\f' => "\\f",
        '\r' => "\\r",
        '"' => "\\\"",
        '\\' => "\\\\",
        < ' ' or '\'' or '<' or '>' => string.Create(CultureInfo.InvariantCulture, $"\\u{(int)c:x4}"),
        _ => null,
    };

    /// <summary>
    /// Adapts a method that writes to a TextWriter into one that returns a string. Null returns
    /// early, so the write function only gets non-null text.
    /// </summary>
    [return: NotNullIfNotNull(nameof(text))]
    private static string? WriteToString(string? text, Action<string, TextWriter> write)
    {
        if (text == null)
        {
            return null;
        }

        using var output = new StringWriter(CultureInfo.InvariantCulture);
        write(text, output);
        return output.ToString();
    }

    /// <summary>
    /// The parameters of a query string. Its text contains one "name=value" pair for each name, with repeated values joined by commas.
    /// </summary>
    private sealed class QueryCollection : NameValueCollection
    {
        /// <summary>
        /// The indexer joins repeated values with commas before they are encoded, so with the
        /// default encoder "a=1&amp;a=2" becomes "a=1%2c2". A null name is written as empty text,
        /// so the query "b" becomes "=b".
        /// </summary>
        public override string ToString() => string.Join('&', AllKeys.Select(name => $"{name}={UrlEncode(this[name])}"));
    }
}
