namespace Nexo;

/// <summary>Fails all requests, as if the machine had no network connection.</summary>
internal sealed class BlockedNetworkHandler : HttpMessageHandler
{
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
        throw new HttpRequestException(
            HttpRequestError.NameResolutionError,
            $"Cannot reach {request.RequestUri!.Host} because network access is disabled.");
}
