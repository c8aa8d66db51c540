/*
 * Sends real requests over the loopback interface to a small web server that runs within the test.
 * The constructor starts the listener and the Serve loop, which hands each request to Respond; the
 * path of the address selects how the server behaves or misbehaves. Tests start a request and then
 * call WaitFor, which keeps running frames of the host while it polls, because the test thread is
 * also the one that drives the game. Dispose closes the listener, and this ends the loop.
 */
using System.Globalization;
using System.IO.Compression;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Xunit;

namespace Nexo.Tests.Services;

public sealed class WebTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly HttpListener _server = new();
    /// <summary>
    /// HttpListener accepts only prefixes that end with a slash, and the tests append their paths
    /// directly to it.
    /// </summary>
    private readonly string _baseUrl = $"http://127.0.0.1:{FindFreePort()}/";

    public WebTests()
    {
        // Field initialisers run before this body, so the host already exists and this choice of
        // handler comes after anything its constructor does.
        SharedHttp.Handler = SharedHttp.Network;
        _server.Prefixes.Add(_baseUrl);
        _server.Start();
        // The task is not awaited, because it runs until the listener is closed.
        Task.Run(Serve);
    }

    public void Dispose()
    {
        _server.Close();
        _host.Dispose();
    }

    /// <param name="expectedResponse">The method, the body and two headers as the server has received them.</param>
    [Theory]
    [InlineData("GET", null, "GET  a=1 b=2")]
    [InlineData("POST", "grün", "POST grün a=1 b=2")]
    [InlineData("POST", null, "POST  a=1 b=2")]
    [InlineData("PUT", "x", "PUT x a=1 b=2")]
    public void ARequestSendsItsMethodHeadersAndBody(string method, string? body, string expectedResponse)
    {
        using var request = new WebRequest(method, _baseUrl + "echo", body == null ? null : Encoding.UTF8.GetBytes(body));
        request.SetHeader("a", "1");
        // HttpClient keeps this header with the content and not with the request, so it is set
        // even where there is no body. The header "b" after it must still arrive.
        request.SetHeader("Content-Type", "text/plain");
        request.SetHeader("b", "2");
        SendAndWait(request);

        Assert.Equal(WebResult.Success, request.Result);
        Assert.Equal(200, request.StatusCode);
        Assert.Null(request.Error);
        Assert.Equal(expectedResponse, request.Text);
        Assert.Equal(Encoding.UTF8.GetBytes(expectedResponse), request.Bytes);
        // The server writes "X-From", so this lookup must not depend on upper and lower case.
        Assert.Equal("farm", request.Headers["x-from"]);
    }

    [Fact]
    public void ALongUploadArrivesCompletely()
    {
        Wine.SkipTestIfRunning("Its web server ends the program when a body arrives in several parts.");
        // The numbers have 38,890 digits and 9,999 spaces between them, which makes 48,889 bytes,
        // too many to rely on a single read.
        var body = string.Join(' ', Enumerable.Range(0, 10_000));
        using var request = new WebRequest("POST", _baseUrl + "echo", Encoding.UTF8.GetBytes(body));
        SendAndWait(request);

        Assert.Equal($"POST {body} a= b=", request.Text);
    }

    /// <summary>
    /// The status shows how far a request came: "slow" has 0 as no header arrives, while "cut" has
    /// 200 because its connection breaks only after the headers. The text stays empty unless the
    /// body was received completely.
    /// </summary>
    [Theory]
    [InlineData("missing", WebResult.ProtocolError, 404, "404", "no such page")]
    [InlineData("slow", WebResult.ConnectionError, 0, "Request timeout", "")]
    [InlineData("cut", WebResult.ConnectionError, 200, "connection was lost", "")]
    [InlineData("huge", WebResult.DataProcessingError, 200, "too large", "")]
    [InlineData("bomb", WebResult.DataProcessingError, 200, "too large", "")]
    [InlineData("badzip", WebResult.DataProcessingError, 200, "is invalid", "")]
    public void AFailedRequestReportsItsError(
        string path, WebResult expectedResult, int expectedStatusCode, string expectedError, string expectedText)
    {
        if (path is "cut" or "huge")
        {
            Wine.SkipTestIfRunning("Its web server cannot send a response in several parts.");
        }

        var timeout = path == "slow" ? 1 : 30;
        // The limit lies between the short pages and the 200,000 bytes of "huge". For "bomb" it
        // has to be applied to the decompressed size.
        using var request = new WebRequest("GET", _baseUrl + path) { Timeout = timeout, MaxResponseSize = 100_000 };
        SendAndWait(request);

        Assert.Equal(expectedResult, request.Result);
        Assert.Equal(expectedStatusCode, request.StatusCode);
        Assert.Equal(expectedText, request.Text);
        Assert.Contains(expectedError, request.Error, StringComparison.Ordinal);
    }

    [Fact]
    public void AnEndlessRedirectIsFollowedTenTimes()
    {
        using var request = new WebRequest("GET", _baseUrl + "round?0");
        SendAndWait(request);

        // The first response has the number 0 and each redirect adds 1, so 10 is the response
        // after the tenth redirect. It is returned as it is, although it redirects again.
        Assert.Equal("10", request.Headers["x-round"]);
    }

    [Fact]
    public void TheSharedClientLimitsTheSizeOfResponses()
    {
        // This response is small, but exceeds the limit when it is decompressed.
        var responseTask = SharedHttp.Client.GetAsync(new Uri(_baseUrl + "bomb"), TestContext.Current.CancellationToken);
        // Frames run during the wait; the task is not awaited, so that its exception can be
        // examined below.
        WaitFor(() => responseTask.IsCompleted);

        // A task wraps its error in an AggregateException, hence the inner one. Had the request
        // succeeded, the value would be null and this check would fail.
        var error = Assert.IsType<HttpRequestException>(responseTask.Exception?.InnerException);
        Assert.Equal(HttpRequestError.ConfigurationLimitExceeded, error.HttpRequestError);
    }

    /// <summary>
    /// Names under ".invalid" are reserved and never resolve. The last two addresses are rejected
    /// for their form, as they are not web addresses.
    /// </summary>
    [Theory]
    [InlineData("http://127.0.0.1:1/", WebFailure.CannotConnect)]
    [InlineData("http://nowhere.invalid/", WebFailure.CannotResolveHost)]
    [InlineData("file:///etc/hostname", WebFailure.InvalidRequest)]
    [InlineData("no address", WebFailure.InvalidRequest)]
    public void ARequestWithoutAServerFails(string url, WebFailure expectedFailure)
    {
        using var request = new WebRequest("GET", url);
        SendAndWait(request);

        Assert.Equal(WebResult.ConnectionError, request.Result);
        Assert.Equal(expectedFailure, request.Failure);
        Assert.Equal(0, request.StatusCode);
    }

    [Fact]
    public void AHeaderValueWithALineBreakIsRejected()
    {
        using var request = new WebRequest("GET", _baseUrl + "echo");
        // If the line break were sent as it is, the server would read "b: 2" as a header of its
        // own. The error is reported through the request after sending, not thrown here.
        request.SetHeader("a", "1\r\nb: 2");
        SendAndWait(request);

        Assert.Equal(WebFailure.InvalidRequest, request.Failure);
    }

    [Fact]
    public void ADisposedRequestIsAborted()
    {
        // There is no "using" because disposing is the step under test. No frame runs afterwards,
        // so Dispose itself must complete the request.
        var request = new WebRequest("GET", _baseUrl + "slow");
        request.Send();
        request.Dispose();

        Assert.True(request.IsDone);
        Assert.Equal(WebFailure.Aborted, request.Failure);
    }

    [Fact]
    public void WebDownloadFetchesAPage()
    {
        // A download starts on construction, without a call to send it. Passing a body makes it a
        // POST, as the echo shows.
        using var found = new WebDownload(_baseUrl + "echo", [.. "A"u8], new Dictionary<string, string> { ["a"] = "7" });
        using var missing = new WebDownload(_baseUrl + "missing");
        WaitFor(() => found.IsDone && missing.IsDone);

        Assert.Equal("POST A a=7 b=", found.Text);
        Assert.Null(found.Error);
        Assert.Contains("404", missing.Error, StringComparison.Ordinal);
    }

    private static int FindFreePort()
    {
        // With port 0 the system picks a free one. The probe releases it on return, so that the
        // listener can take it.
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        return ((IPEndPoint)probe.LocalEndpoint).Port;
    }

    private void SendAndWait(WebRequest request)
    {
        request.Send();
        WaitFor(() => request.IsDone);
    }

    /// <summary>Runs frames until the condition is true, for 20 seconds at most.</summary>
    private void WaitFor(Func<bool> condition)
    {
        // SpinUntil calls this function on the thread of the test, so frames and conditions never
        // run at the same time. A frame runs before each check, since requests may need one to
        // make progress.
        var isDone = SpinWait.SpinUntil(
            () =>
            {
                _host.RunFrames();
                return condition();
            },
            TimeSpan.FromSeconds(20));
        Assert.True(isDone);
    }

    private async Task Serve()
    {
        while (_server.IsListening)
        {
            try
            {
                var context = await _server.GetContextAsync();
                // Each request is answered in its own task, so reading a long body does not keep
                // the loop from accepting the next request.
                _ = Task.Run(() => Respond(context.Request, context.Response));
            }
            catch (Exception e) when (e is HttpListenerException or ObjectDisposedException)
            {
                // Closing the listener makes the pending call throw, which is the normal end of
                // this loop.
                return;
            }
        }
    }

    private static void Respond(HttpListenerRequest request, HttpListenerResponse response)
    {
        // Headers must be set before the response is closed or written to, as they are sent first.
        response.Headers["X-From"] = "farm";
        switch (request.Url!.AbsolutePath)
        {
            case "/echo":
                var body = new StreamReader(request.InputStream, Encoding.UTF8).ReadToEnd();
                var echo = $"{request.HttpMethod} {body} a={request.Headers["a"]} b={request.Headers["b"]}";
                response.Close(Encoding.UTF8.GetBytes(echo), false);
                break;
            case "/missing":
                response.StatusCode = 404;
                response.Close("no such page"u8.ToArray(), false);
                break;
            case "/slow":
                // This page never responds.
                break;
            case "/round":
                // The query includes its question mark: for "?3" the slice gives 3, and the
                // redirect leads to "?4".
                var round = int.Parse(request.Url.Query[1..], CultureInfo.InvariantCulture);
                response.Headers["X-Round"] = $"{round}";
                response.Redirect($"/round?{round + 1}");
                response.Close();
                break;
            case "/cut":
                // The header promises 100 bytes but only 10 follow. Flushing sends the headers and
                // these bytes before the connection is aborted, so the client sees status 200 and
                // then the loss.
                response.ContentLength64 = 100;
                response.OutputStream.Write(new byte[10]);
                response.OutputStream.Flush();
                response.Abort();
                break;
            case "/huge":
                // A chunked response has no Content-Length, so the client learns only by counting
                // that it is too large.
                response.SendChunked = true;
                response.Close(new byte[200_000], false);
                break;
            case "/bomb":

                // Compressed, this response is small, but the client must not decompress all of it.
                response.Headers["Content-Encoding"] = "gzip";
                // The content exceeds the limit of the shared client by a single byte, and zeros
                // compress to very little.
                response.Close(Compress(new byte[SharedHttp.MaxResponseSize + 1]), false);
                break;
            case "/badzip":
                response.Headers["Content-Encoding"] = "gzip";
                response.Close("no zip at all"u8.ToArray(), false);
                break;
        }
    }

    private static byte[] Compress(byte[] content)
    {
        using var zipped = new MemoryStream();
        // Disposing the GZipStream writes the end of the data and also closes the memory stream,
        // whose ToArray still works afterwards.
        using (var zip = new GZipStream(zipped, CompressionLevel.Fastest))
        {
            zip.Write(content);
        }

        return zipped.ToArray();
    }
}
