using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Xunit;
using Errors = System.Net.Security.SslPolicyErrors;
using Status = System.Security.Cryptography.X509Certificates.X509ChainStatusFlags;

namespace Nexo.Tests.Services;

/// <summary>Which servers a request with <see cref="WebGateway.ChecksRevocation"/> trusts.</summary>
public sealed class CertificateTests
{
    [Theory]
    [InlineData(Errors.None, true)]
    [InlineData(Errors.RemoteCertificateChainErrors, true, Status.RevocationStatusUnknown)]
    [InlineData(Errors.RemoteCertificateChainErrors, false, Status.Revoked)]
    [InlineData(Errors.RemoteCertificateChainErrors, false, Status.RevocationStatusUnknown, Status.UntrustedRoot)]
    [InlineData(Errors.RemoteCertificateChainErrors, false)]
    [InlineData(Errors.RemoteCertificateNameMismatch, false)]
    [InlineData(Errors.RemoteCertificateNameMismatch | Errors.RemoteCertificateChainErrors, false, Status.RevocationStatusUnknown)]
    [InlineData(Errors.RemoteCertificateNotAvailable, false)]
    public void OnlyAnUnknownRevocationIsOverlooked(Errors errors, bool isTrusted, params Status[] chain) =>
        Assert.Equal(isTrusted, NetworkHandler.IsTrusted(errors, [.. chain.Select(static status => new X509ChainStatus { Status = status })]));

    [Fact]
    public void ThePlatformsWordForAnUnknownRevocationIsUnderstood()
    {
        Wine.SkipHere("it does not know how strong a key is, so none can be issued.");
        using var root = Issue("CN=root", null);
        using var server = Issue("CN=farm.example", root);
        using var chain = new X509Chain();
        chain.ChainPolicy.TrustMode = X509ChainTrustMode.CustomRootTrust;
        chain.ChainPolicy.CustomTrustStore.Add(root);
        chain.ChainPolicy.RevocationMode = X509RevocationMode.Online;

        Assert.False(chain.Build(server));
        Assert.True(NetworkHandler.IsTrusted(Errors.RemoteCertificateChainErrors, chain.ChainStatus));
    }

    private static X509Certificate2 Issue(string name, X509Certificate2? issuer)
    {
        using var key = RSA.Create(2048);
        var request = new CertificateRequest(name, key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        request.CertificateExtensions.Add(new X509BasicConstraintsExtension(issuer == null, false, 0, true));

        // Nobody may vouch for longer than he is vouched for himself, not even for the second between two readings of the clock.
        return issuer == null
            ? request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1))
            : request.Create(issuer, issuer.NotBefore, issuer.NotAfter, [1]);
    }
}
