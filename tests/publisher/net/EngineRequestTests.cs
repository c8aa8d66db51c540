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

/// <summary>Requests through the engine itself, up to its door.</summary>
public class EngineRequestTests : KernelTest
{
    private readonly NexoWebClient _client;

    public EngineRequestTests() => _client = new NexoWebClient(new NetSettings.Builder().Build(), new NexoThreadDispatcher());

    [Fact]
    public void MethodHeadersAndBodyReachTheServerAndItsAnswerComesBack()
    {
        WebGateway.Handler = new Door(async asked =>
        {
            var text = $"{asked.Method} {asked.RequestUri!.AbsoluteUri} {asked.Headers.GetValues("x").Single()} {await asked.Content!.ReadAsStringAsync()}";
            return new HttpResponseMessage(HttpStatusCode.Conflict) { Content = new StringContent(text), Headers = { { "y", "z" } } };
        });
        using var request = _client.CreateRequest(WebMethod.Patch, "https://farm.example/a b", Encoding.UTF8.GetBytes("grün"))!;
        request.Headers["x"] = "1";
        var result = Finish(request);
        Assert.Equal((WebError.Status, HtmlStatus.Conflict), (result.ErrorValue.ErrorType, result.Response!.HtmlStatus));
        Assert.Equal("PATCH https://farm.example/a%20b 1 grün", result.Response.Text);
        Assert.Equal("z", result.Response.GetHeader("Y"));
    }

    [Theory]
    [InlineData(HttpRequestError.NameResolutionError, WebError.NoInternet, "Cannot resolve destination host", 1)]
    [InlineData(HttpRequestError.ConnectionError, WebError.UnknownError, "Cannot connect to destination host.", 4)]
    [InlineData(HttpRequestError.SecureConnectionError, WebError.UnknownError, "a secure connection to the server cannot be made.", 4)]
    public void TheEnginesFailuresAreUnderstood(HttpRequestError failure, WebError expected, string message, int attempts)
    {
        var asked = 0;
        WebGateway.Handler = new Door(_ =>
        {
            asked++;
            throw new HttpRequestException(failure);
        });
        using var request = _client.CreateRequest(WebMethod.Get, "https://farm.example/", null)!;
        var result = Finish(request);
        Assert.Equal((expected, true, attempts), (result.ErrorValue.ErrorType, result.IsRetryable, asked));
        Assert.EndsWith(message, result.ErrorInfo!.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void ASilentServerIsGivenUp()
    {
        WebGateway.Handler = new Door(static _ => new TaskCompletionSource<HttpResponseMessage>().Task);
        using var request = _client.CreateRequest(WebMethod.Get, "https://farm.example/", null)!;
        var sent = request.Send();
        Host.Run(14.9);
        Assert.False(sent.IsCompleted);
        Host.Run(0.2);
        Assert.Equal("Request timed out after 15 seconds.", sent.Result.ErrorInfo!.Message);
    }

    [Fact]
    public void OpenRequestsTakeNoMemoryInAFrame()
    {
        using var arrived = new CountdownEvent(50);
        WebGateway.Handler = new Door(_ =>
        {
            arrived.Signal();
            return new TaskCompletionSource<HttpResponseMessage>().Task;
        });
        for (var i = 0; i < arrived.InitialCount; i++)
        {
            _client.CreateRequest(WebMethod.Get, "https://farm.example/", null)!.Send();
        }

        // One that is late would knock at the door of the next test.
        Assert.True(arrived.Wait(Patience));
        Host.RunFrames(10);
        Assert.Equal(0, AllocatedMemory.Measure(() => Host.RunFrames()));
    }

    private Quenza.Core.Net.WebResult Finish(WebRequestBase request)
    {
        // The server answers in real time, so the clock of the game must hardly move meanwhile.
        Host.FrameDuration = 1e-6;
        var sent = request.Send();
        for (var watch = Stopwatch.StartNew(); !sent.IsCompleted && watch.Elapsed < Patience;)
        {
            Host.RunFrames();
            Thread.Yield();
        }

        return sent.Result;
    }

    private sealed class Door(Func<HttpRequestMessage, Task<HttpResponseMessage>> answer) : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            answer(request).WaitAsync(cancellationToken);
    }
}
