using Nexo;
using Outside;
using Outside.Pages;
using Vrelworks.Framework.Core.PlatformUtils;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.QWebStore;

/// <inheritdoc cref="IWebViewCheckout"/>
public sealed class WebViewCheckout : IWebViewCheckout
{
    /// <summary>Above the game, below its dialogs.</summary>
    private const int Order = 38_000;
    private const string ReturnToGame = "/store-return";

    /// <summary>So long a page may take before the player sees where he is and can leave.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    private readonly Logger _logger = Logger.Factory.Create<WebViewCheckout>();
    private SceneObject? _container;
    private Rectangle? _webviewRectFrame;
    private IWebView? _webview;
    private SceneObject? _loadingSpinnerInstance;
    private CancellationTokenSource? _loadingTimeoutCancellation;

    /// <summary>How the screen could turn before the player came here; none while he is not.</summary>
    private ScreenOrientationSnapshot? _snapShot;

    public event EventHandler? OnWebviewClosed;

    public void Initialize()
    {
        if (!_container.Exists())
        {
            _container = Ui.Canvas("checkout").With<Canvas>(static canvas => canvas.SortingOrder = Order).Children(
                Ui.Box("WebviewRect").FillWindow().Out(out Rectangle frame)).Wake();
            _webviewRectFrame = frame;
            _container.KeepAcrossScenes();
        }
    }

    public void OpenWebview(string url)
    {
        _logger.Debug("Opening the URL: " + SecretMask.Address(url));
        _snapShot ??= ScreenOrientationSnapshot.Take();
        if (_webview == null)
        {
            _webview = AddWebview();
            _ = ShowLater(_webview);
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
        Guard.Raise(OnWebviewClosed, this);

        // A listener may have opened the next one.
        if (_webview == null)
        {
            RestoreOrientation();
            CleanupLoadingPrefab();
        }
    }

    public void ShowLoadingPrefab(object? loadingPrefab)
    {
        if (loadingPrefab == null)
        {
            return;
        }

        CleanupLoadingPrefab();
        try
        {
            // Added last, it is drawn above its siblings, though below the page.
            _loadingSpinnerInstance = Templates.Instantiate((Func<SceneObject>)loadingPrefab, _container.Exists() ? _container : null);
            _logger.Debug("[WebView] Loading prefab shown immediately");
            _loadingTimeoutCancellation = new CancellationTokenSource();
            _ = CleanupLater(_loadingTimeoutCancellation.Token);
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

    private static bool LeadsBack(string url) => url.Contains(ReturnToGame, StringComparison.OrdinalIgnoreCase);

    private static bool IsBlank(string url) => url is "" or "about:blank";

    /// <summary>Nothing of it is seen before a page is there.</summary>
    private IWebView AddWebview()
    {
        var view = Surroundings.AddWebView(_webviewRectFrame!);
        (view.ShowsSpinner, view.ShowsToolbar, view.Background, view.Alpha) = (true, true, Color.Black, 0);
        view.OrientationChanged += orientation =>
        {
            _logger.Debug("[WebView] Orientation changed to: {0}", orientation);
            view.Resize();
        };
        view.PageStarted += url => While(view, () => FollowStart(url));
        view.PageFinished += (status, url) => While(view, () => FollowEnd(status, url));
        view.LoadingFailed += error => While(view, () =>
        {
            var url = error.Extras.GetValueOrDefault("failingURL") as string ?? "<unknown>";
            _logger.Error("WebView error while loading {0}: {1} - {2}", SecretMask.Address(url), error.Code, error.Message);
            CloseWebview();
        });
        view.ShouldClose = () =>
        {
            While(view, CloseWebview);
            return true;
        };
        return view;
    }

    /// <summary>What a view tells after its end is about nothing.</summary>
    private void While(IWebView view, Action react)
    {
        if (_webview == view)
        {
            react();
        }
    }

    private void FollowStart(string url)
    {
        if (IsBlank(url))
        {
            return;
        }

        _logger.Debug("[WebView] Started → " + SecretMask.Address(url));
        if (LeadsBack(url))
        {
            _logger.Debug("[WebView] Intercepting close URL: " + SecretMask.Address(url));
            _webview!.Stop();
            CloseWebview();
        }
    }

    private void FollowEnd(int status, string url)
    {
        if (IsBlank(url))
        {
            return;
        }

        _logger.Debug("[WebView] Finished ({0}) → {1}", status, SecretMask.Address(url));
        if (LeadsBack(url))
        {
            _logger.Debug("[WebView] Detected return URL, closing webview: " + SecretMask.Address(url));
            CloseWebview();
            return;
        }

        AllowRotation();
        _webview!.Alpha = 1;
    }

    private void AllowRotation()
    {
        Screen.RotatesToPortrait = Screen.RotatesToLandscapeLeft = Screen.RotatesToLandscapeRight = true;
        Screen.Orientation = ScreenOrientation.AutoRotation;
        _logger.Debug("Enabled auto-rotation for webview session");
    }

    private void RestoreOrientation()
    {
        if (_snapShot is { } before)
        {
            before.Rollback();
            _snapShot = null;
            _logger.Debug("Restored landscape orientation");
        }
    }

    private void DestroyWebview()
    {
        var view = _webview;
        _webview = null;
        if (view != null)
        {
            Guard.Run(view.Destroy);
        }
    }

    /// <summary>A page that never comes must not keep the player before a view that he cannot see.</summary>
    private async Task ShowLater(IWebView view)
    {
        await Task.Delay(Patience, Clock.Source);
        While(view, () => view.Alpha = 1);
    }

    private async Task CleanupLater(CancellationToken end)
    {
        const ConfigureAwaitOptions Quietly = ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext;
        await Task.Delay(Patience, Clock.Source, end).ConfigureAwait(Quietly);
        if (!end.IsCancellationRequested)
        {
            CleanupLoadingPrefab();
            _webview?.Alpha = 1;
        }
    }
}
