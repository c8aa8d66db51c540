/*
 * Holds the replaceable encoding rules behind HttpUtility, which calls the shared Current
 * instance. The HTML and header methods pass a function to WriteEscaped that returns the
 * replacement for a character, or null to keep it. URL methods work on bytes instead, because an
 * escape stands for one byte. Subclasses can override the public instance methods, and a reset
 * puts the default encoder back.
 */
using System.Globalization;
using System.Net;
using System.Text;
using Nexo;

namespace Quenza.Core.Util;

/// <summary>
/// Encodes text for HTML, URLs and headers. Programs can replace the encoder through <see cref="Current"/>. Null stays null.
/// </summary>
public class HttpEncoder
{
    private const char FullWidthLessThan = '\uff1c';
    private const char FullWidthGreaterThan = '\uff1e';

    static HttpEncoder() => StaticState.OnReset(static () => Current = new HttpEncoder());

    public static HttpEncoder Current { get; set; } = new();

    /// <summary>Escapes control characters in the name and value of a header.</summary>
    public virtual void HeaderNameValueEncode(
        string? headerName, string? headerValue, out string? encodedHeaderName, out string? encodedHeaderValue)
    {
        encodedHeaderName = EncodeHeader(headerName);
        encodedHeaderValue = EncodeHeader(headerValue);
    }

    /// <summary>
    /// Leaves "&gt;" as it is, unlike HtmlEncode.
    /// </summary>
    public virtual void HtmlAttributeEncode(string? value, TextWriter output) => WriteEscaped(value, output, static c => c switch
    {
        '&' => "&amp;",
        '"' => "&quot;",
        '\'' => "&#39;",
        '<' => "&lt;",
        _ => null,
    });

    public virtual void HtmlDecode(string? value, TextWriter output) => WebUtility.HtmlDecode(value, output);

    /// <summary>
    /// Besides the markup characters, U+00A0 to U+00FF and the two full-width angle brackets become
    /// decimal references, so "é" turns into "&amp;#233;". Other characters pass through unchanged.
    /// </summary>
    public virtual void HtmlEncode(string? value, TextWriter output) => WriteEscaped(value, output, static c => c switch
    {
        '&' => "&amp;",
        '<' => "&lt;",
        '>' => "&gt;",
        '"' => "&quot;",
        '\'' => "&#39;",
        (>= '\u00a0' and <= '\u00ff') or FullWidthLessThan or FullWidthGreaterThan =>
            string.Create(CultureInfo.InvariantCulture, $"&#{(int)c};"),
        _ => null,
    });

    /// <summary>Encodes bytes as in an HTML form, where a space becomes "+".</summary>
    public virtual byte[]? UrlEncode(byte[]? bytes, int offset, int count) => System.Web.HttpUtility.UrlEncodeToBytes(bytes, offset, count);

    /// <summary>Escapes spaces, control characters and non-ASCII characters in a URL and its query. Keeps existing escapes.</summary>
    public virtual string? UrlPathEncode(string? value)
    {
        if (value == null)
        {
            return null;
        }

        var encodedText = new StringBuilder(value.Length);
        foreach (var utf8Byte in Encoding.UTF8.GetBytes(value))
        {
            // This range includes "%", "?" and "&", which is why existing escapes and the query
            // structure survive.
            if (utf8Byte is > 0x20 and < 0x7f)
            {
                encodedText.Append((char)utf8Byte);
            }
            else
            {
                // A character outside ASCII yields one escape for each of its UTF-8 bytes: "é b"
                // becomes "%c3%a9%20b".
                encodedText.Append(CultureInfo.InvariantCulture, $"%{utf8Byte:x2}");
            }
        }

        return encodedText.ToString();
    }

    /// <summary>
    /// Writes nothing for null. The escape function sees one UTF-16 unit at a time, so it gets the
    /// halves of a surrogate pair separately.
    /// </summary>
    internal static void WriteEscaped(string? value, TextWriter output, Func<char, string?> escape)
    {
        foreach (var c in value ?? "")
        {
            if (escape(c) is { } escaped)
            {
                output.Write(escaped);
            }
            else
            {
                output.Write(c);
            }
        }
    }

    private static string? EncodeHeader(string? value)
    {
        // Text without control characters is returned as the same string, with no writer
        // allocated.
        if (value == null || !value.Any(IsControl))
        {
            return value;
        }

        using var text = new StringWriter(CultureInfo.InvariantCulture);
        // Two digits are enough because control characters end at 0x7f. A line break "\r\n"
        // becomes "%0d%0a", so it can't end the header line.
        WriteEscaped(value, text, static c => IsControl(c) ? string.Create(CultureInfo.InvariantCulture, $"%{(int)c:x2}") : null);
        return text.ToString();
    }

    /// <summary>
    /// Tab is the one character below the space that is kept.
    /// </summary>
    private static bool IsControl(char c) => c is (< ' ' and not '\t') or '\u007f';
}
