namespace Backend;

/// <summary>Sends requests to a world behind a real server. Their addresses stay as they are for the world and for whoever sent them.</summary>
public sealed class ServerHandler(Uri server, HttpMessageHandler network) : DelegatingHandler(network)
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        var address = request.RequestUri!;
        request.Headers.Host ??= address.Authority;
        request.RequestUri = new Uri(server, address.PathAndQuery);
        try
        {
            return await base.SendAsync(request, cancellationToken).ConfigureAwait(false);
        }
        finally
        {
            request.RequestUri = address;
        }
    }
}
