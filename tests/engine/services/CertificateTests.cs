/*
 * Checks the decision of NetworkHandler.IsTrusted about the errors of a server certificate. The
 * first test passes made-up combinations of errors and chain statuses. The second builds a real
 * chain from certificates issued here, because the statuses that a platform reports for an unknown
 * revocation can differ from the made-up ones.
 */
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Xunit;
using Errors = System.Net.Security.SslPolicyErrors;
using Status = System.Security.Cryptography.X509Certificates.X509ChainStatusFlags;

namespace Nexo.Tests.Services;

/// <summary>Tests which server certificates are trusted if <see cref="SharedHttp.ChecksRevocation"/> is set.</summary>
public sealed class CertificateTests
{
    /// <summary>
    /// An unknown revocation status is tolerated only if it is the sole problem. A second status, a
    /// wrong name or a chain error without any status leads to rejection.
    /// </summary>
    [Theory]
    [InlineData(Errors.None, true)]
    [InlineData(Errors.RemoteCertificateChainErrors, true, Status.RevocationStatusUnknown)]
    [InlineData(Errors.RemoteCertificateChainErrors, false, Status.Revoked)]
    [InlineData(Errors.RemoteCertificateChainErrors, false, Status.RevocationStatusUnknown, Status.UntrustedRoot)]
    [InlineData(Errors.RemoteCertificateChainErrors, false)]
    [InlineData(Errors.RemoteCertificateNameMismatch, false)]
    [InlineData(Errors.RemoteCertificateNameMismatch | Errors.RemoteCertificateChainErrors, false, Status.RevocationStatusUnknown)]
    [InlineData(Errors.RemoteCertificateNotAvailable, false)]
    public void OnlyAnUnknownRevocationStatusIsTolerated(Errors errors, bool isTrusted, params Status[] chain)
    {
        var chainStatus = chain.Select(static status => new X509ChainStatus { Status = status }).ToArray();
        Assert.Equal(isTrusted, NetworkHandler.IsTrusted(errors, chainStatus));
    }

    [Fact]
    public void TheUnknownRevocationStatusOfThisPlatformIsTolerated()
    {
        Wine.SkipTestIfRunning("It cannot issue certificates, because it does not know the strength of keys.");
        using var root = IssueCertificate("CN=root", issuer: null);
        // The certificate contains no address for revocation lists, so the online check cannot
        // determine its status. The root is trusted explicitly below, which leaves this as the
        // only problem.
        using var server = IssueCertificate("CN=farm.example", root);
        using var chain = new X509Chain();
        chain.ChainPolicy.TrustMode = X509ChainTrustMode.CustomRootTrust;
        chain.ChainPolicy.CustomTrustStore.Add(root);
        chain.ChainPolicy.RevocationMode = X509RevocationMode.Online;

        // Without a failed build, the next check would prove nothing.
        Assert.False(chain.Build(server));
        Assert.True(NetworkHandler.IsTrusted(Errors.RemoteCertificateChainErrors, chain.ChainStatus));
    }

    /// <summary>
    /// Without an issuer, the certificate is self-signed and marked as an authority. It then keeps
    /// its private key, which is needed to sign the next certificate.
    /// </summary>
    private static X509Certificate2 IssueCertificate(string name, X509Certificate2? issuer)
    {
        using var key = RSA.Create(2048);
        var request = new CertificateRequest(name, key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        request.CertificateExtensions.Add(new X509BasicConstraintsExtension(issuer == null, false, 0, true));

        // A certificate must not be valid longer than that of its issuer. Reading the clock again would exceed the limit.
        return issuer == null
            ? request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1))
            : request.Create(issuer, issuer.NotBefore, issuer.NotAfter, [1]);
    }
}
