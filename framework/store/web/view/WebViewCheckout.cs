using Nexo;
using Outside;
using Outside.Pages;
using Vrelworks.Framework.Core.PlatformUtils;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.QWebStore;

/// <inheritdoc cref="IWebViewCheckout"/>
public sealed class WebViewCheckout : IWebViewCheckout
{
    /// <summary>The sorting order of the canvas, above the game and below its dialogs.</summary>
    private const int SortingOrder = 38_000;
    private const string ReturnPath = "/store-return";

    /// <summary>How long to wait for a page before the web view is shown anyway, so that the player can close it.</summary>
    private static readonly TimeSpan LoadingTimeout = TimeSpan.FromSeconds(30);

    private readonly Logger _logger = Logger.Factory.Create<WebViewCheckout>();
    private SceneObject? _container;
    private UiTransform? _webviewRectFrame;
    private IWebView? _webview;
    private SceneObject? _loadingSpinnerInstance;
    private CancellationTokenSource? _loadingTimeoutCancellation;

    /// <summary>The screen orientation settings from before the checkout opened, or null if no checkout is open.</summary>
    private ScreenOrientationSnapshot? _snapShot;

    public event EventHandler? OnWebviewClosed;

    public void Initialize()
    {
        if (!_container.Exists())
        {
            _container = Ui.Canvas("checkout").With<Canvas>(static canvas => canvas.SortingOrder = SortingOrder).Children(
                Ui.Box("WebviewRect").FillWindow().StoreIn(out UiTransform frame)).AddToScene();
            _webviewRectFrame = frame;
            _container.KeepAcrossScenes();
        }
    }

    public void OpenWebview(string url)
    {
        _logger.Debug("Opening the URL: " + SecretMask.MaskUrl(url));
        _snapShot ??= ScreenOrientationSnapshot.Take();
        if (_webview == null)
        {
            // The new web view is transparent until a page has loaded or the timeout has expired.
            _webview = AddWebview();
            _ = RevealAfterTimeout(_webview);
        }

        _webview.Load(url);
        _webview.Show();
    }

    public void CloseWebview()
    {
        if (_webview == null)
        {
            CleanupLoadingPrefab();
            return;
        }

        DestroyWebview();
        SafeInvoker.Raise(OnWebviewClosed, this);

        // A listener may have opened another checkout.
        if (_webview == null)
        {
            RestoreOrientation();
            CleanupLoadingPrefab();
        }
    }

    /// <param name="loadingPrefab">A function that creates the object to show, or null to show nothing.</param>
    public void ShowLoadingPrefab(object? loadingPrefab)
    {
        if (loadingPrefab == null)
        {
            return;
        }

        CleanupLoadingPrefab();
        try
        {
            // As the last child, it is drawn above its siblings but below the page.
            _loadingSpinnerInstance = Templates.Instantiate((Func<SceneObject>)loadingPrefab, _container.Exists() ? _container : null);
            _logger.Debug("[WebView] Loading prefab shown immediately");
            _loadingTimeoutCancellation = new CancellationTokenSource();
            _ = CleanupAfterTimeout(_loadingTimeoutCancellation.Token);
        }
        catch (Exception e)
        {
            _logger.Warn("[WebView] Failed to show loading prefab early: " + e.Message);
        }
    }

    public void CleanupLoadingPrefab()
    {
        _loadingSpinnerInstance?.Destroy();
        _loadingSpinnerInstance = null;
        _loadingTimeoutCancellation?.Cancel();
        _loadingTimeoutCancellation?.Dispose();
        _loadingTimeoutCancellation = null;
    }

    public void Dispose()
    {
        RestoreOrientation();
        CleanupLoadingPrefab();
        DestroyWebview();
        _container?.Destroy();
    }

    private static bool IsReturnUrl(string url) => url.Contains(ReturnPath, StringComparison.OrdinalIgnoreCase);

    private static bool IsBlank(string url) => url is "" or "about:blank";

    /// <summary>Creates the web view, which stays invisible until a page has loaded.</summary>
    private IWebView AddWebview()
    {
        var webView = PlatformServices.CreateWebView(_webviewRectFrame!);
        webView.ShowsSpinner = true;
        webView.ShowsToolbar = true;
        webView.Background = Color.Black;
        webView.Alpha = 0;
        webView.OrientationChanged += orientation =>
        {
            _logger.Debug("[WebView] Orientation changed to: {0}", orientation);
            webView.Resize();
        };
        webView.PageStarted += url => RunIfOpen(webView, () => HandlePageStarted(url));
        webView.PageFinished += (status, url) => RunIfOpen(webView, () => HandlePageFinished(status, url));
        webView.LoadingFailed += error => RunIfOpen(webView, () =>
        {
            var url = error.Extras.GetValueOrDefault("failingURL") as string ?? "<unknown>";
            _logger.Error("WebView error while loading {0}: {1} - {2}", SecretMask.MaskUrl(url), error.Code, error.Message);
            CloseWebview();
        });
        webView.ShouldClose = () =>
        {
            RunIfOpen(webView, CloseWebview);
            return true;
        };
        return webView;
    }

    /// <summary>Runs the action, unless the web view has been closed in the meantime.</summary>
    private void RunIfOpen(IWebView view, Action action)
    {
        if (_webview == view)
        {
            action();
        }
    }

    private void HandlePageStarted(string url)
    {
        if (IsBlank(url))
        {
            return;
        }

        _logger.Debug("[WebView] Started → " + SecretMask.MaskUrl(url));
        if (IsReturnUrl(url))
        {
            _logger.Debug("[WebView] Intercepting close URL: " + SecretMask.MaskUrl(url));
            _webview!.Stop();
            CloseWebview();
        }
    }

    private void HandlePageFinished(int httpStatus, string url)
    {
        if (IsBlank(url))
        {
            return;
        }

        _logger.Debug("[WebView] Finished ({0}) → {1}", httpStatus, SecretMask.MaskUrl(url));
        if (IsReturnUrl(url))
        {
            _logger.Debug("[WebView] Detected return URL, closing webview: " + SecretMask.MaskUrl(url));
            CloseWebview();
            return;
        }

        AllowRotation();
        _webview!.Alpha = 1;
    }

    private void AllowRotation()
    {
        Screen.CanRotateToPortrait = true;
        Screen.CanRotateToLandscapeLeft = true;
        Screen.CanRotateToLandscapeRight = true;
        Screen.Orientation = ScreenOrientation.AutoRotation;
        _logger.Debug("Enabled auto-rotation for webview session");
    }

    private void RestoreOrientation()
    {
        if (_snapShot is { } orientationSnapshot)
        {
            orientationSnapshot.Rollback();
            _snapShot = null;
            _logger.Debug("Restored landscape orientation");
        }
    }

    private void DestroyWebview()
    {
        var closedWebview = _webview;
        _webview = null;
        if (closedWebview != null)
        {
            SafeInvoker.Run(closedWebview.Destroy);
        }
    }

    /// <summary>Shows the web view after a delay even if no page has loaded, so that the player can close it.</summary>
    private async Task RevealAfterTimeout(IWebView view)
    {
        await Task.Delay(LoadingTimeout, Clock.Source);
        RunIfOpen(view, () => view.Alpha = 1);
    }

    private async Task CleanupAfterTimeout(CancellationToken cancellationToken)
    {
        const ConfigureAwaitOptions Options = ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext;
        await Task.Delay(LoadingTimeout, Clock.Source, cancellationToken).ConfigureAwait(Options);
        if (!cancellationToken.IsCancellationRequested)
        {
            CleanupLoadingPrefab();
            _webview?.Alpha = 1;
        }
    }
}
