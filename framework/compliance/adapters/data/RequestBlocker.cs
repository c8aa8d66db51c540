using Nexo;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Blocks all requests except those to one endpoint, while the servers delete the player's data.</summary>
/// <remarks>
/// The servers would permanently store anything that they receive during the deletion. Blocked requests fail as if there were no network,
/// so their senders keep the data for later.
/// </remarks>
internal sealed class RequestBlocker : DelegatingHandler
{
    private readonly HttpMessageHandler _previousHandler = SharedHttp.Handler;
    private readonly string _allowedPath;

    /// <param name="allowedPath">The end of the URL path that remains allowed.</param>
    public RequestBlocker(string allowedPath)
    {
        _allowedPath = allowedPath;
        InnerHandler = _previousHandler;
        SharedHttp.Handler = this;
    }

    /// <summary>Allows all requests again.</summary>
    public void AllowAllRequests() => SharedHttp.Handler = _previousHandler;

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        if (!request.RequestUri!.AbsolutePath.EndsWith(_allowedPath, StringComparison.Ordinal))
        {
            throw new HttpRequestException(
                HttpRequestError.NameResolutionError, "Requests are blocked while the player's data is being deleted.");
        }

        return base.SendAsync(request, cancellationToken);
    }
}
