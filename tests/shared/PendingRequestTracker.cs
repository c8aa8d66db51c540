using System.Collections.Concurrent;

namespace Nexo.Tests;

/// <summary>Forwards requests to the servers and counts those that are pending.</summary>
/// <remarks>
/// A test runs minutes of game time in moments, but the servers respond in real time. Tests therefore wait while requests are pending.
/// </remarks>
internal sealed class PendingRequestTracker(HttpMessageHandler servers) : DelegatingHandler(servers)
{
    private int _open;

    /// <summary>The paths of all requests, in the order in which they were sent.</summary>
    public ConcurrentQueue<string> Asked { get; } = new();

    /// <summary>Whether a request is waiting for its response, or a response has not been disposed yet.</summary>
    public bool IsBusy => Volatile.Read(ref _open) > 0;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        Interlocked.Increment(ref _open);
        Asked.Enqueue(request.RequestUri!.AbsolutePath);
        try
        {
            var response = await base.SendAsync(request, cancellationToken);
            return new Answer(response, End);
        }
        catch
        {
            End();
            throw;
        }
    }

    private void End() => Interlocked.Decrement(ref _open);

    /// <summary>A copy of a response that reports when it is disposed.</summary>
    private sealed class Answer : HttpResponseMessage
    {
        private Action? _onEnd;

        public Answer(HttpResponseMessage response, Action onEnd)
            : base(response.StatusCode)
        {
            Content = response.Content;
            RequestMessage = response.RequestMessage;
            _onEnd = onEnd;
            foreach (var (name, values) in response.Headers.NonValidated)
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
