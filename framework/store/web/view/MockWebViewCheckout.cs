namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>Shows nothing and remembers what it was asked for.</summary>
public sealed class MockWebViewCheckout : IWebViewCheckout
{
    public event EventHandler? OnWebviewClosed;

    public bool IsInitialized { get; private set; }

    public bool IsWebviewOpen { get; private set; }

    public string? LastOpenedUrl { get; private set; }

    public object? LastLoadingPrefab { get; private set; }

    public void Initialize() => IsInitialized = true;

    public void OpenWebview(string url) => (LastOpenedUrl, IsWebviewOpen) = (url, true);

    public void CloseWebview()
    {
        IsWebviewOpen = false;
        OnWebviewClosed?.Invoke(this, EventArgs.Empty);
    }

    public void ShowLoadingPrefab(object? loadingPrefab) => LastLoadingPrefab = loadingPrefab;

    public void CleanupLoadingPrefab() => LastLoadingPrefab = null;

    public void Dispose() => (IsInitialized, IsWebviewOpen, LastOpenedUrl, LastLoadingPrefab) = (false, false, null, null);
}
