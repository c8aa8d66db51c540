using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Text;
using Nexo;
using Xunit;

namespace Framework.Tests.Network;

/// <summary>Base class for tests with a simulated server, which records all requests and returns the response that a test sets.</summary>
public abstract class NetworkTest : IDisposable
{
    private static readonly TimeSpan WaitTimeout = TimeSpan.FromSeconds(20);

    protected NetworkTest()
    {
        Console = new ConsoleLog();
        SharedHttp.Handler = new TestServer(this);
    }

    protected HeadlessHost Host { get; } = new();

    /// <summary>The received requests, each as "METHOD URL|HEADERS|BODY".</summary>
    protected ConcurrentQueue<string> ReceivedRequests { get; } = new();

    /// <summary>The status and body of all responses. With status 0, the server does not respond.</summary>
    protected (int Status, string Body) ServerResponse { get; set; } = (200, "{}");

    private protected ConsoleLog Console { get; }

    public virtual void Dispose() => Host.Dispose();

    /// <summary>
    /// Runs frames until other threads have made the condition true. The game's clock barely advances. The test fails after 20 seconds.
    /// </summary>
    protected void WaitFor(Func<bool> condition, Func<string>? describeFailure = null)
    {
        var frameDuration = Host.FrameDuration;
        Host.FrameDuration = 1e-6;
        var stopwatch = Stopwatch.StartNew();
        var isFulfilled = condition();
        while (!isFulfilled && stopwatch.Elapsed < WaitTimeout)
        {
            Host.RunFrames();
            Thread.Yield();
            isFulfilled = condition();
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
