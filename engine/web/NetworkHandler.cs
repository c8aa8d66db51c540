using System.Net;
using System.Net.Security;
using System.Security.Cryptography.X509Certificates;

namespace Nexo;

/// <summary>The sockets of this machine. Requests with <see cref="WebGateway.ChecksRevocation"/> get connections of their own.</summary>
internal sealed class NetworkHandler(TimeSpan pingTimeout) : HttpMessageHandler
{
    // A server that redirects to itself is asked that often for each request.
    private const int MostRedirects = 10;

    private readonly HttpMessageInvoker _sockets = Open(new SslClientAuthenticationOptions(), pingTimeout);

    private readonly Lazy<HttpMessageInvoker> _carefulSockets = new(() => Open(new SslClientAuthenticationOptions
    {
        CertificateRevocationCheckMode = X509RevocationMode.Online,
        RemoteCertificateValidationCallback = static (_, _, chain, errors) => IsTrusted(errors, chain?.ChainStatus ?? []),
    }, pingTimeout));

    /// <summary>Whether the platform trusts a certificate, or only could not learn whether it has been revoked.</summary>
    internal static bool IsTrusted(SslPolicyErrors errors, X509ChainStatus[] chain) =>
        errors == SslPolicyErrors.None
        || (errors == SslPolicyErrors.RemoteCertificateChainErrors && chain.Length > 0 && Array.TrueForAll(
            chain, static link => (link.Status & ~(X509ChainStatusFlags.RevocationStatusUnknown | X509ChainStatusFlags.OfflineRevocation)) == 0));

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        var isCareful = request.Options.TryGetValue(WebGateway.ChecksRevocation, out var isWanted) && isWanted;
        return (isCareful ? _carefulSockets.Value : _sockets).SendAsync(request, cancellationToken);
    }

    private static HttpMessageInvoker Open(SslClientAuthenticationOptions security, TimeSpan pingTimeout) => new(new SocketsHttpHandler
    {
        AutomaticDecompression = DecompressionMethods.All,
        KeepAlivePingDelay = TimeSpan.FromMinutes(1),
        KeepAlivePingTimeout = pingTimeout,
        MaxAutomaticRedirections = MostRedirects,
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
        SslOptions = security,
        UseCookies = false,
    });
}
