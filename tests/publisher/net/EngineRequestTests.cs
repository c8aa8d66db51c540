/*
 * Sends requests from a NexoWebClient through the engine's shared HTTP client to a handler that
 * each test puts into SharedHttp.Handler, so the test itself plays the server. That handler is
 * shared state and must be set before a request is sent. The handler answers in real time, while
 * the client's timeouts follow the game clock, which moves only when Host runs frames. SendAndWait
 * brings the two together for tests that need an answer; the timeout and memory tests leave their
 * requests pending and run the frames themselves.
 */
using System.Diagnostics;
using System.Net;
using System.Text;
using Nexo;
using Nexo.Tests;
using Publisher.Tests.Kernel;
using Quenza.Core.Net;
using Quenza.Core.NexoUtil;
using Xunit;

namespace Publisher.Tests.Net;

/// <summary>Tests requests that the engine sends through its shared HTTP client.</summary>
public class EngineRequestTests : PublisherTestBase
{
    private readonly NexoWebClient _client;

    public EngineRequestTests() => _client = new NexoWebClient(new NetSettings.Builder().Build(), new NexoThreadDispatcher());

    [Fact]
    public void RequestAndResponseAreTransferredCompletely()
    {
        // The server returns what it has received.
        SharedHttp.Handler = new FakeServer(static async request =>
        {
            // Single throws if the header is missing or was sent twice.
            var header = request.Headers.GetValues("x").Single();
            var body = await request.Content!.ReadAsStringAsync();
            return new HttpResponseMessage(HttpStatusCode.Conflict)
            {
                Content = new StringContent($"{request.Method} {request.RequestUri!.AbsoluteUri} {header} {body}"),
                Headers = { { "y", "z" } },
            };
        });
        // The space must arrive as %20, and "ü" takes two bytes in UTF-8, so a wrong encoding or a
        // length counted in characters would show in the echoed text.
        using var request = _client.CreateRequest(WebMethod.Patch, "https://farm.example/a b", Encoding.UTF8.GetBytes("grün"))!;
        request.Headers["x"] = "1";
        var result = SendAndWait(request);
        Assert.Equal(WebError.Status, result.ErrorValue.ErrorType);
        Assert.Equal(HtmlStatus.Conflict, result.Response!.HtmlStatus);
        Assert.Equal("PATCH https://farm.example/a%20b 1 grün", result.Response.Text);
        // The server sent "y", so the lookup must ignore case.
        Assert.Equal("z", result.Response.GetHeader("Y"));
    }

    /// <summary>Errors that can be temporary are retried three times.</summary>
    [Theory]
    [InlineData(HttpRequestError.NameResolutionError, WebError.NoInternet, "Cannot resolve destination host", 1)]
    [InlineData(HttpRequestError.ConnectionError, WebError.UnknownError, "Cannot connect to destination host.", 1 + 3)]
    [InlineData(
        HttpRequestError.SecureConnectionError, WebError.UnknownError, "a secure connection to the server cannot be made.", 1 + 3)]
    public void EngineErrorsAreConverted(
        HttpRequestError engineError, WebError expectedError, string expectedMessageEnd, int expectedAttemptCount)
    {
        var attemptCount = 0;
        SharedHttp.Handler = new FakeServer(_ =>
        {
            // Counted before the throw, so the first attempt is included: 1 + 3 retries give 4,
            // and a name that cannot be resolved gives 1.
            attemptCount++;
            throw new HttpRequestException(engineError);
        });
        using var request = _client.CreateRequest(WebMethod.Get, "https://farm.example/", payload: null)!;
        var result = SendAndWait(request);
        Assert.Equal(expectedError, result.ErrorValue.ErrorType);
        Assert.True(result.IsRetryable);
        Assert.Equal(expectedAttemptCount, attemptCount);
        Assert.EndsWith(expectedMessageEnd, result.ErrorInfo!.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void ARequestWithoutAResponseTimesOutAfter15Seconds()
    {
        // Nobody completes this task, so only cancellation can end the request.
        SharedHttp.Handler = new FakeServer(static _ => new TaskCompletionSource<HttpResponseMessage>().Task);
        using var request = _client.CreateRequest(WebMethod.Get, "https://farm.example/", payload: null)!;
        var task = request.Send();
        Host.Run(14.9);
        Assert.False(task.IsCompleted);

        // 14.9 + 0.2 = 15.1 seconds, just past the limit.
        Host.Run(0.2);
        Assert.Equal("Request timed out after 15 seconds.", task.Result.ErrorInfo!.Message);
    }

    [Fact]
    public void PendingRequestsAllocateNoMemoryInAFrame()
    {
        // The loop below takes its count from here, because one signal more than the initial count
        // would throw.
        using var receivedRequests = new CountdownEvent(50);
        SharedHttp.Handler = new FakeServer(_ =>
        {
            receivedRequests.Signal();
            return new TaskCompletionSource<HttpResponseMessage>().Task;
        });
        for (var i = 0; i < receivedRequests.InitialCount; i++)
        {
            _client.CreateRequest(WebMethod.Get, "https://farm.example/", payload: null)!.Send();
        }

        // A late request would reach the handler of the next test.
        Assert.True(receivedRequests.Wait(WaitTimeout));

        // These frames keep what is allocated while the requests start out of the measured frame.
        Host.RunFrames(10);
        Assert.Equal(0, AllocatedMemory.Measure(() => Host.RunFrames()));
    }

    /// <summary>
    /// Runs frames until the request completes or WaitTimeout has passed in real time, so a lost
    /// response fails the test instead of hanging it.
    /// </summary>
    private Quenza.Core.Net.WebResult SendAndWait(WebRequestBase request)
    {
        // The server responds in real time, so the game clock must barely advance in the meantime.
        var originalFrameDuration = Host.FrameDuration;
        // At this length a million frames add up to one second of game time, so the 15-second
        // timeout stays out of reach.
        Host.FrameDuration = 1e-6;
        var task = request.Send();
        var stopwatch = Stopwatch.StartNew();
        while (!task.IsCompleted && stopwatch.Elapsed < WaitTimeout)
        {
            Host.RunFrames();
            Thread.Yield();
        }

        // Restored before the assertion, which would skip this step by throwing.
        Host.FrameDuration = originalFrameDuration;
        Assert.True(task.IsCompleted);

        return task.Result;
    }

    private sealed class FakeServer(Func<HttpRequestMessage, Task<HttpResponseMessage>> respond) : HttpMessageHandler
    {
        /// <summary>
        /// WaitAsync ends the wait on cancellation even if the handler's own task never completes.
        /// </summary>
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            respond(request).WaitAsync(cancellationToken);
    }
}
