namespace Benchmarks;

/// <summary>Delays each request to simulate distant servers, and counts the requests.</summary>
internal sealed class LongRoad(HttpMessageHandler servers, int milliseconds) : DelegatingHandler(servers)
{
    public int Requests { get; private set; }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        Requests++;
        await Task.Delay(milliseconds, cancellationToken);
        return await base.SendAsync(request, cancellationToken);
    }
}
