/*
 * Checks the web response model without sending anything: how it classifies status codes, looks up
 * headers, converts text to bytes and prints itself for a log. Each test builds a response
 * directly from a status, text, bytes and headers, any of which but the status may be null.
 */
using Quenza.Core.Net;
using Xunit;

namespace Publisher.Tests.Net;

public class WebModelTests
{
    /// <summary>
    /// The category follows the hundreds even when the code itself has no name: 430 is Undefined
    /// but still a ClientError. Codes outside the known hundreds, such as 99 and 600, have no
    /// category, and 0 has a value of its own. Being a server error is not enough for a retry, as
    /// 501 shows.
    /// </summary>
    [Theory]
    [InlineData(429, HtmlStatus.TooManyRequests, HtmlStatusCategory.ClientError, false)]
    [InlineData(430, HtmlStatus.Undefined, HtmlStatusCategory.ClientError, false)]
    [InlineData(226, HtmlStatus.ImUsed, HtmlStatusCategory.Success, false)]
    [InlineData(0, HtmlStatus.Empty, HtmlStatusCategory.Empty, false)]
    [InlineData(-1, HtmlStatus.Undefined, HtmlStatusCategory.Undefined, false)]
    [InlineData(99, HtmlStatus.Undefined, HtmlStatusCategory.Undefined, false)]
    [InlineData(600, HtmlStatus.Undefined, HtmlStatusCategory.Undefined, false)]
    [InlineData(501, HtmlStatus.NotImplemented, HtmlStatusCategory.ServerError, false)]
    [InlineData(502, HtmlStatus.BadGateway, HtmlStatusCategory.ServerError, true)]
    [InlineData(504, HtmlStatus.GatewayTimeout, HtmlStatusCategory.ServerError, true)]
    public void StatusCodesAreClassified(int code, HtmlStatus status, HtmlStatusCategory category, bool isRetryable)
    {
        var response = new BasicWebResponse(code, null, null, null);
        Assert.Equal(status, response.HtmlStatus);
        Assert.Equal(category, response.HtmlStatusCategory);
        Assert.Equal(isRetryable, HtmlStatusUtils.IsRetryable(response.HtmlStatus));
    }

    [Fact]
    public void HeadersAreCaseInsensitive()
    {
        var response = new BasicWebResponse(200, "", bytes: null, new Dictionary<string, string> { ["CONTENT-TYPE"] = "text/plain" });
        Assert.Equal("text/plain", response.GetHeader("Content-type"));
        Assert.Null(response.GetHeader("Content-Length"));
    }

    /// <summary>The text is encoded only once. Binary data is not decoded.</summary>
    [Fact]
    public void TextIsAlsoAvailableAsBytes()
    {
        var textResponse = new BasicWebResponse(200, "grün", bytes: null, headers: null);
        Assert.Equal("grün"u8.ToArray(), textResponse.Bytes);
        // Both reads give the same array, so a caller that changes it changes what later readers
        // see.
        Assert.Same(textResponse.Bytes, textResponse.Bytes);

        var binaryResponse = new BasicWebResponse(200, text: null, [1], headers: null);
        Assert.Null(binaryResponse.Text);
    }

    /// <summary>
    /// The token is found by its property name even inside a nested array, and the rest of the body
    /// stays as it was. A body that is not JSON is printed unchanged.
    /// </summary>
    [Theory]
    [InlineData("""{"egg":1,"tokens":[{"refresh_token":"abc"}]}""", """{"egg":1,"tokens":[{"refresh_token":"[Redacted]"}]}""")]
    [InlineData("<html>", "<html>")]
    public void SecretsAreRemovedFromLoggedResponses(string body, string expected)
    {
        var response = new BasicWebResponse(200, body, bytes: null, new Dictionary<string, string> { ["Set-Cookie"] = "a=1", ["X"] = "2" });
        // Headers come before the status and the text, and each entry ends with a line feed, which
        // a log reader can split on.
        Assert.Equal(
            $"response.header: Set-Cookie = [Redacted]\nresponse.header: X = 2\nresponse.Status = 200\nresponse.Text = {expected}\n",
            response.ToString());
    }

    /// <summary>At most 512 bytes are shown.</summary>
    [Theory]
    [InlineData(2, "response.BytesCount = 2\nresponse.Bytes = [00-00]\n")]
    [InlineData(512, "-00]\n")]
    [InlineData(513, "-00 . . . ]\n")]
    public void ALoggedImageShowsItsFirstBytes(int length, string expectedEnd)
    {
        // The content type is in mixed case on purpose. Exactly 512 bytes are printed to the end,
        // while a 513th is replaced by the dots.
        var response = new BasicWebResponse(200, null, new byte[length], new Dictionary<string, string> { ["Content-Type"] = "Image/PNG" });
        Assert.EndsWith(expectedEnd, response.ToString(), StringComparison.Ordinal);
    }
}
