namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>How links come into the game and lead out of it.</summary>
public interface IPlatformLayer : IDisposable
{
    event EventHandler<PlatformLayerDeepLinkReceivedEventArgs>? OnDeepLinkReceived;

    void Initialize();

    /// <summary>The link that the game was started with, or none.</summary>
    string? GetColdBootDeepLink();

    /// <summary>Shows a page in the browser. False when that refuses it.</summary>
    bool OpenURL(string url);
}
