/*
 * Sends one request per case through the inherited client, completes it with a chosen status,
 * message or header, and checks the result. Send must come before Respond, because Respond
 * completes the latest attempt and then runs the frame that processes it. Outcomes that are not
 * connection errors end the task after a single answer, while connection errors are first retried
 * by the client itself.
 */
using Quenza.Core.Net;
using Xunit;

namespace Publisher.Tests.Net;

/// <summary>Tests how status codes and error messages of the engine are converted to results.</summary>
public class WebResultTests : WebClientTestBase
{
    /// <summary>
    /// If the HTTP status is missing, it can be part of the error message. Some messages begin with an error code of the operating system.
    /// </summary>
    /// <remarks>An error without an HTTP error status means that the response is incomplete, so its body is not returned.</remarks>
    [Theory]
    [InlineData(200, null, WebError.None, false, 200, true)]
    [InlineData(304, null, WebError.None, false, 304, true)]
    [InlineData(304, "odd", WebError.Status, false, 304, false)]
    [InlineData(404, "HTTP/1.1 404 Not Found", WebError.Status, false, 404, true)]
    [InlineData(429, "HTTP/1.1 429", WebError.Status, false, 429, true)]
    [InlineData(500, "HTTP/1.1 500", WebError.Status, false, 500, true)]
    [InlineData(503, "HTTP/1.1 503", WebError.Status, true, 503, true)]
    [InlineData(0, "401: who are you", WebError.Status, false, 401, true)]
    [InlineData(0, "something else", WebError.UnknownError, false, 0, false)]
    [InlineData(200, "something else", WebError.UnknownError, false, 200, false)]
    [InlineData(0, "Request timeout", WebError.Timeout, true, 0, false)]
    [InlineData(0, "timeout exceeded", WebError.Timeout, true, 0, false)]
    [InlineData(0, "java.net.SocketTimeoutException: x", WebError.Timeout, true, 0, false)]
    [InlineData(0, "No internet connection found.", WebError.NoInternet, true, 0, false)]
    [InlineData(0, "The Internet connection appears to be offline.", WebError.NoInternet, true, 0, false)]
    [InlineData(0, "Network is unreachable", WebError.NoInternet, true, 0, false)]
    [InlineData(0, "Cannot resolve destination host", WebError.NoInternet, true, 0, false)]
    [InlineData(0, "java.net.NoRouteToHostException: x", WebError.NoInternet, true, 0, false)]
    [InlineData(0, "Could not resolve host: x", WebError.NoDns, true, 0, false)]
    [InlineData(0, "A server with the specified hostname could not be found.", WebError.NoDns, true, 0, false)]
    [InlineData(0, "Resolving host timed out: x", WebError.NoDns, true, 0, false)]
    [InlineData(0, "java.net.UnknownHostException: x", WebError.NoDns, true, 0, false)]
    [InlineData(0, "-1001,late", WebError.Timeout, true, 0, false)]
    [InlineData(0, "-1000,bad", WebError.BadRequest, false, 0, false)]
    [InlineData(0, "-1011,odd", WebError.UnknownError, false, 0, false)]
    [InlineData(0, "-1101,file", WebError.UnknownError, false, 0, false)]
    [InlineData(0, "-2000,cache", WebError.UnknownError, false, 0, false)]
    [InlineData(0, "3,timeout exceeded", WebError.UnknownError, false, 0, false)]
    public void RequestOutcomesAreClassified(
        int status, string? errorMessage, WebError expectedError, bool isRetryable, int expectedStatus, bool hasBody)
    {
        using var request = CreateGetRequest();
        var task = request.Send();
        // The same body is sent in each case, so a null text in the result means that the client
        // dropped it. With status 200 and "something else", for example, the status is kept but
        // the text is not.
        Respond(status, "body", errorMessage);
        var result = task.Result;
        // ErrorValue is read only for a failure; None stands for success in the table.
        Assert.Equal(expectedError, result.IsSuccessful ? WebError.None : result.ErrorValue.ErrorType);
        Assert.Equal(isRetryable, result.IsRetryable);
        // A message can supply the missing status: "401: who are you" turns 0 into 401. A number
        // followed by a comma is an error code instead and outweighs the words after it, so
        // "3,timeout exceeded" is not a timeout while "-1001,late" is one.
        Assert.Equal(expectedStatus, result.Response!.Status);
        Assert.Equal(hasBody ? "body" : null, result.Response.Text);
    }

    /// <summary>
    /// The header may hold a whole status line or just the number. Text without a number leaves the
    /// status at 0.
    /// </summary>
    [Theory]
    [InlineData("HTTP/1.1 502 Bad Gateway", 502)]
    [InlineData("404", 404)]
    [InlineData("nothing", 0)]
    public void AMissingStatusIsReadFromAHeader(string header, int expectedStatus)
    {
        using var request = CreateGetRequest();
        var task = request.Send();
        // Set before Respond, which runs the frame that reads the response. The message "odd"
        // contains no status, so the header is the only source.
        LastAttempt.ResponseHeaders["STATUS"] = header;
        Respond(0, text: null, "odd");
        Assert.Equal(expectedStatus, task.Result.Response!.Status);
    }

    /// <summary>Some messages begin with an error code of the operating system.</summary>
    [Theory]
    [InlineData("An SSL error has occurred and a secure connection to the server cannot be made.", WebError.UnknownError)]
    [InlineData("javax.net.ssl.SSLHandshakeException: x", WebError.UnknownError)]
    [InlineData("javax.net.ssl.SSLException: SSL handshake x", WebError.UnknownError)]
    [InlineData("Cannot connect to destination host.", WebError.UnknownError)]
    [InlineData("-1202,certificate", WebError.SslError)]
    [InlineData("-1009,offline", WebError.NoInternet)]
    [InlineData("-1003,host", WebError.NoDns)]
    [InlineData("-1013,who", WebError.UnknownError)]
    public void AConnectionErrorIsRetriedThreeTimes(string errorMessage, WebError expectedError)
    {
        using var request = CreateGetRequest();
        var task = request.Send();
        // One first attempt and three retries. Each answer runs a frame in which the client sends
        // the next attempt, and that becomes the one answered in the following round. Without a
        // retry, the count below would fall short.
        for (var attempt = 1; attempt <= 1 + 3; attempt++)
        {
            Respond(0, text: null, errorMessage);
        }

        Assert.Equal(1 + 3, Attempts.Count);
        // The retry does not depend on the error type: several of these messages end as
        // UnknownError, yet are retried, unlike "something else" in the table above.
        Assert.Equal(expectedError, task.Result.ErrorValue.ErrorType);
        // The client has used up its own retries, but the result still tells the caller that
        // trying again may help.
        Assert.True(task.Result.IsRetryable);
    }

    [Fact]
    public void AnUnknownErrorAfterTheTimeoutIsATimeout()
    {
        using var request = CreateGetRequest();
        var task = request.Send();
        // Sixteen seconds exceed the limit of 15. The message "odd" names no cause, so the elapsed
        // time decides, and the error becomes a retryable timeout instead of an unknown one.
        Host.Run(DefaultTimeoutSeconds + 1);
        Respond(0, text: null, "odd");
        Assert.Equal(WebError.Timeout, task.Result.ErrorValue.ErrorType);
        Assert.True(task.Result.IsRetryable);
    }
}
