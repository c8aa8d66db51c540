using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Text;
using Nexo;
using Xunit;

namespace Framework.Tests.Network;

/// <summary>A running engine, and a server that answers as the test says and keeps what it was asked.</summary>
public abstract class NetworkTest : IDisposable
{
    private static readonly TimeSpan WaitTimeout = TimeSpan.FromSeconds(20);

    protected NetworkTest()
    {
        Console = new ConsoleLog();
        WebGateway.Handler = new TestServer(this);
    }

    protected HeadlessHost Host { get; } = new();

    /// <summary>Each request as "METHOD address|headers|body".</summary>
    protected ConcurrentQueue<string> ReceivedRequests { get; } = new();

    protected (int Status, string Body) ServerResponse { get; set; } = (200, "{}");

    private protected ConsoleLog Console { get; }

    public virtual void Dispose() => Host.Dispose();

    /// <summary>Runs frames until something has happened on its way through other threads. The clock of the game hardly moves.</summary>
    protected void WaitFor(Func<bool> condition, Func<string>? describeFailure = null)
    {
        var (frameDuration, isFulfilled) = (Host.FrameDuration, false);
        Host.FrameDuration = 1e-6;
        for (var stopwatch = Stopwatch.StartNew(); !(isFulfilled = condition()) && stopwatch.Elapsed < WaitTimeout;)
        {
            Host.RunFrames();
            Thread.Yield();
        }

        Host.FrameDuration = frameDuration;
        Assert.True(isFulfilled, isFulfilled ? null : describeFailure?.Invoke());
    }

    protected T WaitFor<T>(Task<T> task)
    {
        WaitFor(() => task.IsCompleted);
        return task.GetAwaiter().GetResult();
    }

    private sealed class TestServer(NetworkTest test) : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var headers = request.Headers.NonValidated.Concat(request.Content?.Headers.NonValidated.AsEnumerable() ?? [])
                .Where(static header => header.Key != "Content-Length")
                .Select(static header => $"{header.Key}={header.Value}");
            var body = request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellationToken);
            test.ReceivedRequests.Enqueue($"{request.Method} {request.RequestUri!.AbsoluteUri}|{string.Join(' ', headers)}|{body}");
            if (test.ServerResponse.Status == 0)
            {
                await Task.Delay(Timeout.Infinite, cancellationToken);
            }

            return new HttpResponseMessage((HttpStatusCode)test.ServerResponse.Status)
            {
                Content = new StringContent(test.ServerResponse.Body, Encoding.UTF8),
                Headers = { { "From", "farm" } },
                RequestMessage = request,
            };
        }
    }
}
