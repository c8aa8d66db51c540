/*
 * Stands in for a real checkout by storing the arguments and state of the calls in properties that
 * a caller can inspect. Nothing closes by itself: the closed event is raised only when
 * CloseWebview is called.
 */
namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>Simulates a checkout without showing anything, and records how it was called.</summary>
public sealed class MockWebViewCheckout : IWebViewCheckout
{
    public event EventHandler? OnWebviewClosed;

    public bool IsInitialized { get; private set; }

    public bool IsWebviewOpen { get; private set; }

    public string? LastOpenedUrl { get; private set; }

    public object? LastLoadingPrefab { get; private set; }

    public void Initialize() => IsInitialized = true;

    public void OpenWebview(string url)
    {
        LastOpenedUrl = url;
        IsWebviewOpen = true;
    }

    /// <summary>
    /// The flag is cleared before the event, so a listener sees the checkout as closed and may open
    /// another one without its state being overwritten. LastOpenedUrl is kept.
    /// </summary>
    public void CloseWebview()
    {
        IsWebviewOpen = false;
        OnWebviewClosed?.Invoke(this, EventArgs.Empty);
    }

    public void ShowLoadingPrefab(object? loadingPrefab) => LastLoadingPrefab = loadingPrefab;

    public void CleanupLoadingPrefab() => LastLoadingPrefab = null;

    /// <summary>
    /// Resets the recorded state without raising the closed event.
    /// </summary>
    public void Dispose()
    {
        IsInitialized = false;
        IsWebviewOpen = false;
        LastOpenedUrl = null;
        LastLoadingPrefab = null;
    }
}
