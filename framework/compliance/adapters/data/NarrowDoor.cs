using Nexo;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Blocks all requests except those to one endpoint, while the servers delete the player's data.</summary>
/// <remarks>
/// The servers would permanently store anything that they receive during the deletion. Blocked requests fail as if there were no network, so their
/// senders keep the data for later.
/// </remarks>
internal sealed class NarrowDoor : DelegatingHandler
{
    private readonly HttpMessageHandler _before = WebGateway.Handler;
    private readonly string _path;

    /// <param name="path">The end of the URL path that remains allowed.</param>
    public NarrowDoor(string path)
    {
        (_path, InnerHandler) = (path, _before);
        WebGateway.Handler = this;
    }

    /// <summary>Allows all requests again.</summary>
    public void Open() => WebGateway.Handler = _before;

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
        request.RequestUri!.AbsolutePath.EndsWith(_path, StringComparison.Ordinal)
            ? base.SendAsync(request, cancellationToken)
            : throw new HttpRequestException(HttpRequestError.NameResolutionError, "The player is being forgotten.");
}
