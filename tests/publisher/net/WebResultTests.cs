using Quenza.Core.Net;
using Xunit;

namespace Publisher.Tests.Net;

/// <summary>Tests how status codes and error messages of the engine are converted to results.</summary>
public class WebResultTests : WebClientTestBase
{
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
    public void RequestOutcomesAreClassified(int code, string? error, WebError expected, bool isRetryable, int status, bool hasBody)
    {
        using var request = CreateGetRequest();
        var task = request.Send();
        Respond(code, "body", error);
        var result = task.Result;
        Assert.Equal(expected, result.IsSuccessful ? WebError.None : result.ErrorValue.ErrorType);
        Assert.Equal(isRetryable, result.IsRetryable);
        Assert.Equal(status, result.Response!.Status);
        Assert.Equal(hasBody ? "body" : null, result.Response.Text);
    }

    [Theory]
    [InlineData("HTTP/1.1 502 Bad Gateway", 502)]
    [InlineData("404", 404)]
    [InlineData("nothing", 0)]
    public void AMissingStatusIsReadFromAHeader(string line, int status)
    {
        using var request = CreateGetRequest();
        var task = request.Send();
        LastAttempt.ResponseHeaders["STATUS"] = line;
        Respond(0, text: null, "odd");
        Assert.Equal(status, task.Result.Response!.Status);
    }

    [Theory]
    [InlineData("An SSL error has occurred and a secure connection to the server cannot be made.", WebError.UnknownError)]
    [InlineData("javax.net.ssl.SSLHandshakeException: x", WebError.UnknownError)]
    [InlineData("javax.net.ssl.SSLException: SSL handshake x", WebError.UnknownError)]
    [InlineData("Cannot connect to destination host.", WebError.UnknownError)]
    [InlineData("-1202,certificate", WebError.SslError)]
    [InlineData("-1009,offline", WebError.NoInternet)]
    [InlineData("-1003,host", WebError.NoDns)]
    [InlineData("-1013,who", WebError.UnknownError)]
    public void AConnectionErrorIsTriedFourTimes(string error, WebError expected)
    {
        using var request = CreateGetRequest();
        var task = request.Send();
        for (var i = 0; i < 4; i++)
        {
            Respond(0, text: null, error);
        }

        Assert.Equal(4, Attempts.Count);
        Assert.Equal(expected, task.Result.ErrorValue.ErrorType);
        Assert.True(task.Result.IsRetryable);
    }

    [Fact]
    public void AnUnknownErrorAfterTheTimeLimitIsATimeout()
    {
        using var request = CreateGetRequest();
        var task = request.Send();
        Host.Run(16);
        Respond(0, text: null, "odd");
        Assert.Equal(WebError.Timeout, task.Result.ErrorValue.ErrorType);
        Assert.True(task.Result.IsRetryable);
    }
}
