namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>Shows the checkout of the web store inside the game.</summary>
public interface IWebViewCheckout : IDisposable
{
    /// <summary>Raised once for each opening, whatever ended it.</summary>
    event EventHandler? OnWebviewClosed;

    void Initialize();

    void OpenWebview(string url);

    void CloseWebview();

    /// <param name="loadingPrefab">A template of a scene object, shown until the page is there.</param>
    void ShowLoadingPrefab(object? loadingPrefab);

    void CleanupLoadingPrefab();
}
