namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>Shows the checkout of the web store inside the game.</summary>
public interface IWebViewCheckout : IDisposable
{
    /// <summary>Raised once when an open checkout closes, regardless of the reason.</summary>
    event EventHandler? OnWebviewClosed;

    void Initialize();

    void OpenWebview(string url);

    void CloseWebview();

    /// <param name="loadingPrefab">The template of a scene object that is shown until the page has loaded.</param>
    void ShowLoadingPrefab(object? loadingPrefab);

    void CleanupLoadingPrefab();
}
