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
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    protected NetworkTest()
    {
        Console = new ConsoleLines();
        WebGateway.Handler = new Server(this);
    }

    protected HeadlessHost Host { get; } = new();

    /// <summary>Each request as "METHOD address|headers|body".</summary>
    protected ConcurrentQueue<string> Asked { get; } = new();

    protected (int Status, string Body) Answer { get; set; } = (200, "{}");

    private protected ConsoleLines Console { get; }

    public virtual void Dispose() => Host.Dispose();

    /// <summary>Runs frames until something has happened on its way through other threads. The clock of the game hardly moves.</summary>
    protected void Await(Func<bool> hasHappened, Func<string>? describe = null)
    {
        var (step, isSeen) = (Host.FrameDuration, false);
        Host.FrameDuration = 1e-6;
        for (var watch = Stopwatch.StartNew(); !(isSeen = hasHappened()) && watch.Elapsed < Patience;)
        {
            Host.RunFrames();
            Thread.Yield();
        }

        Host.FrameDuration = step;
        Assert.True(isSeen, isSeen ? null : describe?.Invoke());
    }

    protected T Await<T>(Task<T> task)
    {
        Await(() => task.IsCompleted);
        return task.GetAwaiter().GetResult();
    }

    private sealed class Server(NetworkTest test) : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var headers = request.Headers.NonValidated.Concat(request.Content?.Headers.NonValidated.AsEnumerable() ?? [])
                .Where(static header => header.Key != "Content-Length")
                .Select(static header => $"{header.Key}={header.Value}");
            var body = request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellationToken);
            test.Asked.Enqueue($"{request.Method} {request.RequestUri!.AbsoluteUri}|{string.Join(' ', headers)}|{body}");
            if (test.Answer.Status == 0)
            {
                await Task.Delay(Timeout.Infinite, cancellationToken);
            }

            return new HttpResponseMessage((HttpStatusCode)test.Answer.Status)
            {
                Content = new StringContent(test.Answer.Body, Encoding.UTF8),
                Headers = { { "From", "farm" } },
                RequestMessage = request,
            };
        }
    }
}
