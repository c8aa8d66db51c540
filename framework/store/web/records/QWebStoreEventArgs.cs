using Nexo;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>A received deep link, with a token that lets the game decide when to process the link.</summary>
public class QWebStoreDeepLinkReceivedEventArgs(DeepLinkUrlWrapper url, QWebStoreDeepLinkProcessToken processToken) : EventArgs
{
    public DeepLinkUrlWrapper UrlWrapper { get; } = url ?? throw new ArgumentNullException(nameof(url));

    public QWebStoreDeepLinkProcessToken ProcessToken { get; } = processToken ?? throw new ArgumentNullException(nameof(processToken));

    public string Url => UrlWrapper.Url;
}

/// <summary>A deep link that could not be processed.</summary>
/// <param name="retryToken">The token for another attempt, or null if another attempt would not help.</param>
public class QWebStoreDeepLinkProcessFailedEventArgs(DeepLinkUrlWrapper url, QWebStoreDeepLinkRetryToken? retryToken) : EventArgs
{
    public DeepLinkUrlWrapper UrlWrapper { get; } = url ?? throw new ArgumentNullException(nameof(url));

    public QWebStoreDeepLinkRetryToken? RetryToken => retryToken;

    public string Url => UrlWrapper.Url;
}

/// <summary>A failed attempt to open the web store.</summary>
/// <param name="url">The link, as far as it had been built. It may contain the player's token.</param>
public class QWebStoreDirectAuthProcessFailedEventArgs(string url) : EventArgs
{
    public string Url => url;

    public override string ToString() => $"DirectAuthentication (Url:{SecretMask.MaskUrl(Url)})";
}

public class PlatformLayerDeepLinkReceivedEventArgs(string url) : EventArgs
{
    public string Url => url;
}
