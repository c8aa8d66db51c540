using System.Collections.Concurrent;

namespace Nexo.Tests;

/// <summary>Forwards requests to the servers and counts those that are pending.</summary>
/// <remarks>
/// Tests let the game time run much faster than real time, but the servers respond in real time. Tests therefore wait while requests are
/// pending.
/// </remarks>
internal sealed class PendingRequestTracker(HttpMessageHandler servers) : DelegatingHandler(servers)
{
    private int _pendingCount;

    /// <summary>The paths of all requests, in the order in which they were sent.</summary>
    public ConcurrentQueue<string> RequestedPaths { get; } = new();

    /// <summary>Whether a request is waiting for its response, or a response has not been disposed yet.</summary>
    public bool IsBusy => Volatile.Read(ref _pendingCount) > 0;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        Interlocked.Increment(ref _pendingCount);
        RequestedPaths.Enqueue(request.RequestUri!.AbsolutePath);
        try
        {
            var response = await base.SendAsync(request, cancellationToken);
            return new TrackedResponse(response, CompleteRequest);
        }
        catch
        {
            CompleteRequest();
            throw;
        }
    }

    private void CompleteRequest() => Interlocked.Decrement(ref _pendingCount);

    /// <summary>A copy of a response that reports when it is disposed.</summary>
    private sealed class TrackedResponse : HttpResponseMessage
    {
        private Action? _onDisposed;

        public TrackedResponse(HttpResponseMessage response, Action onDisposed)
            : base(response.StatusCode)
        {
            Content = response.Content;
            RequestMessage = response.RequestMessage;
            _onDisposed = onDisposed;
            foreach (var (name, values) in response.Headers.NonValidated)
            {
                Headers.TryAddWithoutValidation(name, values);
            }
        }

        protected override void Dispose(bool disposing)
        {
            base.Dispose(disposing);
            Interlocked.Exchange(ref _onDisposed, null)?.Invoke();
        }
    }
}
