/*
 * Checks web text encoding, query string handling, hashing and the running of child processes
 * against fixed expected values. The encoding cases are computed while the theory data is built,
 * so the test that receives them only compares two strings. The process tests start the platform's
 * real shell, which lets one test body check exit codes and both output streams on Windows and
 * elsewhere.
 */
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public class WebAndProcessTests
{
    private static readonly string Shell = OperatingSystem.IsWindows() ? "cmd" : "sh";

    /// <summary>The option that makes the shell run the command that follows.</summary>
    private static readonly string ShellOption = OperatingSystem.IsWindows() ? "/c" : "-c";

    /// <summary>Each entry has an encoded, decoded or parsed text and its expected value.</summary>
    public static TheoryData<string?, string?> Encodings => new()
    {
        { HttpUtility.UrlEncode("a b&c~é!()*-._"), "a+b%26c%7e%c3%a9!()*-._" },
        { HttpUtility.UrlEncodeUnicode("a b é"), "a+b+%u00e9" },
        { HttpUtility.UrlDecode("a+b%26%C3%a9%u00e9%zz"), "a b&éé%zz" },
        { HttpUtility.UrlPathEncode("/a b/é?c=%20 d"), "/a%20b/%c3%a9?c=%20%20d" },
        { HttpUtility.HtmlEncode("<a href=\"'&\">é＜€"), "&lt;a href=&quot;&#39;&amp;&quot;&gt;&#233;&#65308;€" },
        { HttpUtility.HtmlAttributeEncode("<a>\"'&é"), "&lt;a>&quot;&#39;&amp;é" },
        { HttpUtility.HtmlDecode("&lt;&eacute;&#233;&#xe9;&nothing;&amp"), "<ééé&nothing;&amp" },
        { HttpUtility.JavaScriptStringEncode("\"\\\n\u0001'<>é", addDoubleQuotes: true), "\"\\\"\\\\\\n\\u0001\\u0027\\u003c\\u003eé\"" },
        { HttpUtility.JavaScriptStringEncode(null, addDoubleQuotes: true), "\"\"" },

        // The parser also accepts "&amp;" as a separator, and joins the values of a repeated key with a comma (%2c).
        { HttpUtility.ParseQueryString("?a=1&b=x+y&amp;a=%262&c").ToString(), "a=1%2c%262&b=x+y&=c" },
        { HttpUtility.ParseQueryString("a=1&&b=2").ToString(), "a=1&=&b=2" },
        { HttpUtility.ParseQueryString("?").ToString(), "" },
        { HttpUtility.ParseQueryString(null)?.ToString(), null },
        { HttpUtility.UrlEncode((string?)null), null },
    };

    [Theory]
    [MemberData(nameof(Encodings))]
    public void TextIsEncodedForTheWeb(string? actual, string? expected) => Assert.Equal(expected, actual);

    /// <summary>
    /// Carriage return, line feed and DEL become %0d, %0a and %7f, while the tab passes through
    /// unchanged. An unencoded line break would end the header and start a new one.
    /// </summary>
    [Fact]
    public void ControlCharactersInHeadersAreEncoded()
    {
        HttpEncoder.Current.HeaderNameValueEncode("X-Name", "a\r\nb\tc\u007f", out var name, out var value);
        Assert.Equal("X-Name", name);
        Assert.Equal("a%0d%0ab\tc%7f", value);
    }

    /// <summary>
    /// Both "&amp;" and ";" separate pairs, and only the first "=" splits a key from its value. In
    /// "a=1;b=2=3&amp;&amp;=" the pieces are "a=1", "b=2=3", an empty one and a lone "=", and the
    /// last two yield no pair. A URL without a query gives an empty list rather than null, because
    /// Select would throw on null.
    /// </summary>
    [Theory]
    [InlineData("http://a/?a=1&b=&c", "a:1 b: c:")]
    [InlineData("http://a/?a=1;b=2=3&&=", "a:1 b:2=3")]
    [InlineData("http://a/", "")]
    public void AQueryIsParsedIntoPairs(string url, string expected) =>
        Assert.Equal(expected, string.Join(' ', UriUtils.GetQueryInfoList(new Uri(url))!.Select(pair => $"{pair.Key}:{pair.Value}")));

    /// <summary>
    /// New pairs go after an existing query and before the fragment, and a null value is written as
    /// "n=" with nothing behind it.
    /// </summary>
    [Theory]
    [InlineData("https://a/b#c", "https://a/b?k=v&n=#c")]
    [InlineData("https://a:8443/b?a=1", "https://a:8443/b?a=1&k=v&n=")]
    public void AQueryCanBeExtended(string url, string expected)
    {
        var uri = new Uri(url);
        Assert.Equal(expected, UriUtils.AddQueryInfoList(uri, [new("k", "v"), new("n", null)])!.ToString());
        // With nothing to add, the same instance comes back instead of an equal copy.
        Assert.Same(uri, UriUtils.AddQueryInfoList(uri, []));

        // Only absolute URLs have a query that can be read.
        Assert.Null(UriUtils.GetQueryInfoList(new Uri("/b?a=1", UriKind.Relative)));
    }

    /// <summary>The texts and hashes are examples from the standards FIPS 180 and RFC 4231.</summary>
    [Fact]
    public void HashesMatchTheirStandards()
    {
        Assert.Equal("A9993E364706816ABA3E25717850C26C9CD0D89D", Convert.ToHexString(CryptoUtil.ComputeSHA1Hash("abc"u8.ToArray())));
        Assert.Equal(
            "5BDCC146BF60754E6A042426089575C75A003F089D2739839DEC58B964EC3843",
            Convert.ToHexString(CryptoUtil.ComputeHMACSHA256Hash("Jefe"u8.ToArray(), "what do ya want for nothing?"u8.ToArray())));
    }

    /// <summary>The error output exceeds the pipe buffer, so both output streams must be read at the same time.</summary>
    [Fact]
    public void TheOutputOfAProcessIsReadCompletely()
    {
        // Both commands write 200,000 characters to the error output.
        var errorCommand = OperatingSystem.IsWindows()
            ? $"(for /L %i in (1,1,2000) do @echo {new string('x', 98)}>&2)"
            : "head -c 200000 /dev/zero | tr '\\0' x >&2";
        // The "&&" chain reaches "exit 2" only if the earlier commands succeed, so exit code 2
        // also shows that the error output was written. There is no space before "&&" because cmd
        // would echo it as part of the text.
        var results = CommandLine.Run(Shell, $"{ShellOption} \"{errorCommand}&& echo hello&& exit 2\"");
        var newLine = Environment.NewLine;
        Assert.Equal(2, results.ExitCode);
        Assert.Equal("hello" + newLine, results.StdOut);
        // On Windows this is 2,000 lines of 98 characters plus a two-character line break.
        // Elsewhere, it is 200,000 characters without any line break.
        Assert.Equal(200_000, results.StdErr?.Length);
        // Standard output comes first, whichever stream was written first. Trimming and adding one
        // line break covers both platforms, since only the Windows error text already ends with
        // one.
        Assert.Equal($"hello{newLine}{results.StdErr!.TrimEnd()}{newLine}", results.CombinedOutput);
    }

    [Fact]
    public void TheOutputOfAFailedProcessBecomesTheErrorMessage()
    {
        // A nonzero exit code is enough to cause the exception, and its message is the standard
        // output including the final line break.
        var failure = Assert.Throws<InvalidOperationException>(
            () => CommandLine.RunAndThrowOnError(Shell, $"{ShellOption} \"echo why&& exit 2\""));
        Assert.Equal("why" + Environment.NewLine, failure.Message);
    }

    [Fact]
    public void AProcessThatCannotStartIsReported()
    {
        // Run hands a start failure back in its result, whereas RunAndThrowOnError throws it.
        // ThrowsAny also accepts derived exception types, so the test doesn't depend on the exact
        // one.
        Assert.NotNull(CommandLine.Run("no such program", "").Exception);
        Assert.ThrowsAny<Exception>(() => CommandLine.RunAndThrowOnError("no such program", ""));

        // One character over the limit is enough. The length error is expected rather than a start
        // failure, so the length has to be checked before the process starts.
        var tooLongArguments = new string('x', CommandLine.kMaxCommandLine + 1);
        Assert.Equal("Command line argument string is too long!", CommandLine.Run("echo", tooLongArguments).Exception!.Message);
    }
}
