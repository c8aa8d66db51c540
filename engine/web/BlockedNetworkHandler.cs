namespace Nexo;

/// <summary>Finds no server, as on a machine without a network.</summary>
internal sealed class BlockedNetworkHandler : HttpMessageHandler
{
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
        throw new HttpRequestException(HttpRequestError.NameResolutionError, $"Nobody has opened a way to {request.RequestUri!.Host}.");
}
