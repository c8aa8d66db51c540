/*
 * Routes each request to one of two connection pools and returns the pool's task unchanged.
 * SendAsync reads the request's option and picks the pool; CreateSockets builds both with equal
 * settings except for TLS. Only the revocation-checking pool calls IsTrusted, during its TLS
 * handshakes.
 */
using System.Net;
using System.Net.Security;
using System.Security.Cryptography.X509Certificates;

namespace Nexo;

/// <summary>Sends requests over the network. Requests with <see cref="SharedHttp.ChecksRevocation"/> use separate connections.</summary>
internal sealed class NetworkHandler(TimeSpan pingTimeout) : HttpMessageHandler
{
    // Limits the number of requests to a server that redirects to itself.
    private const int MaxRedirects = 10;

    private readonly HttpMessageInvoker _sockets = CreateSockets(new SslClientAuthenticationOptions(), pingTimeout);

    /// <summary>
    /// Created by the first request that asks for the check; concurrent first requests share one
    /// instance.
    /// </summary>
    private readonly Lazy<HttpMessageInvoker> _revocationCheckingSockets = new(() => CreateSockets(new SslClientAuthenticationOptions
    {
        CertificateRevocationCheckMode = X509RevocationMode.Online,
        RemoteCertificateValidationCallback = static (_, _, chain, errors) => IsTrusted(errors, chain?.ChainStatus ?? []),
    }, pingTimeout));

    /// <summary>Returns whether a certificate is trusted. A certificate whose revocation status is unavailable is also trusted.</summary>
    internal static bool IsTrusted(SslPolicyErrors errors, X509ChainStatus[] chain)
    {
        if (errors == SslPolicyErrors.None)
        {
            return true;
        }

        const X509ChainStatusFlags UnknownRevocation =
            X509ChainStatusFlags.RevocationStatusUnknown | X509ChainStatusFlags.OfflineRevocation;
        // Masks out the two tolerated flags: OfflineRevocation alone leaves 0, but together with
        // NotTimeValid a bit remains and the certificate is rejected.
        var hasOtherErrors = Array.Exists(chain, static element => (element.Status & ~UnknownRevocation) != 0);
        // The equality also rejects a chain error combined with a name mismatch. An empty chain
        // has no status that explains the error, so it is rejected too.
        return errors == SslPolicyErrors.RemoteCertificateChainErrors && chain.Length > 0 && !hasOtherErrors;
    }

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        // A missing option counts as false.
        var checksRevocation = request.Options.TryGetValue(SharedHttp.ChecksRevocation, out var value) && value;
        var sockets = checksRevocation ? _revocationCheckingSockets.Value : _sockets;
        return sockets.SendAsync(request, cancellationToken);
    }

    /// <summary>
    /// The invoker makes the handler's protected SendAsync callable from here. Replacing
    /// connections after five minutes lets DNS changes take effect.
    /// </summary>
    private static HttpMessageInvoker CreateSockets(
        SslClientAuthenticationOptions security, TimeSpan pingTimeout) => new(new SocketsHttpHandler
        {
            AutomaticDecompression = DecompressionMethods.All,
            KeepAlivePingDelay = TimeSpan.FromMinutes(1),
            KeepAlivePingTimeout = pingTimeout,
            MaxAutomaticRedirections = MaxRedirects,
            PooledConnectionLifetime = TimeSpan.FromMinutes(5),
            SslOptions = security,
            UseCookies = false,
        });
}
