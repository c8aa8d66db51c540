namespace Benchmarks;

/// <summary>Delays each request to simulate a distant server, and counts the requests.</summary>
internal sealed class SlowNetworkHandler(HttpMessageHandler backend, int milliseconds) : DelegatingHandler(backend)
{
    public int RequestCount { get; private set; }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        RequestCount++;
        await Task.Delay(milliseconds, cancellationToken);
        return await base.SendAsync(request, cancellationToken);
    }
}
