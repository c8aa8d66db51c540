namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>Receives deep links from the platform and opens links in the browser.</summary>
public interface IPlatformLayer : IDisposable
{
    event EventHandler<PlatformLayerDeepLinkReceivedEventArgs>? OnDeepLinkReceived;

    void Initialize();

    /// <summary>Returns the link that started the game, or null if there is none.</summary>
    string? GetColdBootDeepLink();

    /// <summary>Opens a page in the browser. Returns false if this fails.</summary>
    bool OpenURL(string url);
}
