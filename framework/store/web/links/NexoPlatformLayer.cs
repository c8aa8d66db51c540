using Nexo;
using Outside;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.QWebStore;

/// <inheritdoc cref="IPlatformLayer"/>
public sealed class NexoPlatformLayer : IPlatformLayer
{
    private readonly Logger _logger = Logger.Factory.Create<NexoPlatformLayer>();

    public event EventHandler<PlatformLayerDeepLinkReceivedEventArgs>? OnDeepLinkReceived;

    public void Initialize()
    {
        _logger.Debug("Initializing...");
        DeepLinks.Received += HandleDeepLink;
    }

    public string? GetColdBootDeepLink() => DeepLinks.LaunchLink?.OriginalString;

    public bool OpenURL(string url)
    {
        _logger.Debug("Opening the URL: " + SecretMask.MaskUrl(url));
        return PlatformServices.Browser.Open(url);
    }

    public void Dispose()
    {
        _logger.Debug("Disposing...");
        DeepLinks.Received -= HandleDeepLink;
    }

    private void HandleDeepLink(Uri link)
    {
        _logger.Debug("DeepLink received from platform: " + SecretMask.MaskUrl(link.OriginalString));
        OnDeepLinkReceived?.Invoke(this, new PlatformLayerDeepLinkReceivedEventArgs(link.OriginalString));
    }
}
