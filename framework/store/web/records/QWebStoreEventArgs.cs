using Nexo;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>A link has come; the token leads the player on when the game has time for it.</summary>
public class QWebStoreDeepLinkReceivedEventArgs(DeepLinkUrlWrapper url, QWebStoreDeepLinkProcessToken processToken) : EventArgs
{
    public DeepLinkUrlWrapper UrlWrapper { get; } = url ?? throw new ArgumentNullException(nameof(url));

    public QWebStoreDeepLinkProcessToken ProcessToken { get; } = processToken ?? throw new ArgumentNullException(nameof(processToken));

    public string Url => UrlWrapper.Url;
}

/// <summary>A link has led nowhere.</summary>
/// <param name="retryToken">None when another try would not help.</param>
public class QWebStoreDeepLinkProcessFailedEventArgs(DeepLinkUrlWrapper url, QWebStoreDeepLinkRetryToken? retryToken) : EventArgs
{
    public DeepLinkUrlWrapper UrlWrapper { get; } = url ?? throw new ArgumentNullException(nameof(url));

    public QWebStoreDeepLinkRetryToken? RetryToken => retryToken;

    public string Url => UrlWrapper.Url;
}

/// <summary>A visit that the game began has led nowhere.</summary>
/// <param name="url">The link as far as it was made. It may hold the player's token.</param>
public class QWebStoreDirectAuthProcessFailedEventArgs(string url) : EventArgs
{
    public string Url => url;

    public override string ToString() => $"DirectAuthentication (Url:{SecretMask.Address(Url)})";
}

public class PlatformLayerDeepLinkReceivedEventArgs(string url) : EventArgs
{
    public string Url => url;
}
