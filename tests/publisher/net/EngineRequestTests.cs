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

/// <summary>Tests requests that pass through the engine to its HTTP gateway.</summary>
public class EngineRequestTests : PublisherTestBase
{
    private readonly NexoWebClient _client;

    public EngineRequestTests() => _client = new NexoWebClient(new NetSettings.Builder().Build(), new NexoThreadDispatcher());

    [Fact]
    public void RequestAndResponseAreTransferredCompletely()
    {
        WebGateway.Handler = new FakeServer(async received =>
        {
            var text = $"{received.Method} {received.RequestUri!.AbsoluteUri} {received.Headers.GetValues("x").Single()} {await received.Content!.ReadAsStringAsync()}";
            return new HttpResponseMessage(HttpStatusCode.Conflict) { Content = new StringContent(text), Headers = { { "y", "z" } } };
        });
        using var request = _client.CreateRequest(WebMethod.Patch, "https://farm.example/a b", Encoding.UTF8.GetBytes("grün"))!;
        request.Headers["x"] = "1";
        var result = SendAndWait(request);
        Assert.Equal(WebError.Status, result.ErrorValue.ErrorType);
        Assert.Equal(HtmlStatus.Conflict, result.Response!.HtmlStatus);
        Assert.Equal("PATCH https://farm.example/a%20b 1 grün", result.Response.Text);
        Assert.Equal("z", result.Response.GetHeader("Y"));
    }

    [Theory]
    [InlineData(HttpRequestError.NameResolutionError, WebError.NoInternet, "Cannot resolve destination host", 1)]
    [InlineData(HttpRequestError.ConnectionError, WebError.UnknownError, "Cannot connect to destination host.", 4)]
    [InlineData(HttpRequestError.SecureConnectionError, WebError.UnknownError, "a secure connection to the server cannot be made.", 4)]
    public void EngineErrorsAreConverted(HttpRequestError failure, WebError expected, string message, int attempts)
    {
        var attemptCount = 0;
        WebGateway.Handler = new FakeServer(_ =>
        {
            attemptCount++;
            throw new HttpRequestException(failure);
        });
        using var request = _client.CreateRequest(WebMethod.Get, "https://farm.example/", payload: null)!;
        var result = SendAndWait(request);
        Assert.Equal(expected, result.ErrorValue.ErrorType);
        Assert.True(result.IsRetryable);
        Assert.Equal(attempts, attemptCount);
        Assert.EndsWith(message, result.ErrorInfo!.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void ARequestWithoutAResponseTimesOut()
    {
        WebGateway.Handler = new FakeServer(static _ => new TaskCompletionSource<HttpResponseMessage>().Task);
        using var request = _client.CreateRequest(WebMethod.Get, "https://farm.example/", payload: null)!;
        var task = request.Send();
        Host.Run(14.9);
        Assert.False(task.IsCompleted);

        Host.Run(0.2);
        Assert.Equal("Request timed out after 15 seconds.", task.Result.ErrorInfo!.Message);
    }

    [Fact]
    public void PendingRequestsAllocateNoMemoryInAFrame()
    {
        using var arrived = new CountdownEvent(50);
        WebGateway.Handler = new FakeServer(_ =>
        {
            arrived.Signal();
            return new TaskCompletionSource<HttpResponseMessage>().Task;
        });
        for (var i = 0; i < arrived.InitialCount; i++)
        {
            _client.CreateRequest(WebMethod.Get, "https://farm.example/", payload: null)!.Send();
        }

        // A late request would reach the handler of the next test.
        Assert.True(arrived.Wait(WaitTimeout));

        Host.RunFrames(10);
        Assert.Equal(0, AllocatedMemory.Measure(() => Host.RunFrames()));
    }

    private Quenza.Core.Net.WebResult SendAndWait(WebRequestBase request)
    {
        // The server responds in real time, so the game clock must barely advance in the meantime.
        var frameDuration = Host.FrameDuration;
        Host.FrameDuration = 1e-6;
        var task = request.Send();
        var watch = Stopwatch.StartNew();
        while (!task.IsCompleted && watch.Elapsed < WaitTimeout)
        {
            Host.RunFrames();
            Thread.Yield();
        }

        Host.FrameDuration = frameDuration;
        Assert.True(task.IsCompleted);

        return task.Result;
    }

    private sealed class FakeServer(Func<HttpRequestMessage, Task<HttpResponseMessage>> respond) : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            respond(request).WaitAsync(cancellationToken);
    }
}
