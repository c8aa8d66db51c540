using System.Collections.Concurrent;

namespace Nexo.Tests;

/// <summary>The way to the servers. They work in real time, of which a game passes minutes in a moment: it has to know when to wait for them.</summary>
internal sealed class PendingRequestTracker(HttpMessageHandler servers) : DelegatingHandler(servers)
{
    private int _open;

    /// <summary>The paths of all requests, in their order.</summary>
    public ConcurrentQueue<string> Asked { get; } = new();

    /// <summary>Whether somebody waits for an answer, or still has to read it.</summary>
    public bool IsBusy => Volatile.Read(ref _open) > 0;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        Interlocked.Increment(ref _open);
        Asked.Enqueue(request.RequestUri!.AbsolutePath);
        try
        {
            return new Answer(await base.SendAsync(request, cancellationToken), End);
        }
        catch
        {
            End();
            throw;
        }
    }

    private void End() => Interlocked.Decrement(ref _open);

    /// <summary>Tells when it has been read and put away.</summary>
    private sealed class Answer : HttpResponseMessage
    {
        private Action? _onEnd;

        public Answer(HttpResponseMessage answer, Action onEnd)
            : base(answer.StatusCode)
        {
            (Content, RequestMessage, _onEnd) = (answer.Content, answer.RequestMessage, onEnd);
            foreach (var (name, values) in answer.Headers.NonValidated)
            {
                Headers.TryAddWithoutValidation(name, values);
            }
        }

        protected override void Dispose(bool disposing)
        {
            base.Dispose(disposing);
            Interlocked.Exchange(ref _onEnd, null)?.Invoke();
        }
    }
}
