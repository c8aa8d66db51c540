using Nexo;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// While servers are asked to forget the player, it lets out nothing but that: they would keep for good what they are told meanwhile. All
/// others find no network, and keep what they have to tell.
/// </summary>
internal sealed class NarrowDoor : DelegatingHandler
{
    private readonly HttpMessageHandler _before = WebGateway.Handler;
    private readonly string _path;

    /// <param name="path">With which the addresses end that are let out.</param>
    public NarrowDoor(string path)
    {
        (_path, InnerHandler) = (path, _before);
        WebGateway.Handler = this;
    }

    /// <summary>Lets out everything again.</summary>
    public void Open() => WebGateway.Handler = _before;

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
        request.RequestUri!.AbsolutePath.EndsWith(_path, StringComparison.Ordinal)
            ? base.SendAsync(request, cancellationToken)
            : throw new HttpRequestException(HttpRequestError.NameResolutionError, "The player is being forgotten.");
}
