namespace Backend;

/// <summary>
/// Redirects requests to a backend in another process. The backend still receives the original host name, and the caller's request keeps
/// its URL.
/// </summary>
public sealed class RemoteBackendHandler(Uri serverUrl, HttpMessageHandler innerHandler) : DelegatingHandler(innerHandler)
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        var originalUrl = request.RequestUri!;

        // The backend finds the service by the original host name.
        request.Headers.Host ??= originalUrl.Authority;
        request.RequestUri = new Uri(serverUrl, originalUrl.PathAndQuery);
        try
        {
            return await base.SendAsync(request, cancellationToken).ConfigureAwait(false);
        }
        finally
        {
            // The request belongs to the caller, who may still read its URL.
            request.RequestUri = originalUrl;
        }
    }
}
