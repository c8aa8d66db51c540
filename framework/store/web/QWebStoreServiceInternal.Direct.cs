using Nexo;
using Vrelworks.Framework.Core.Threading;
using static Vrelworks.Framework.Services.QWebStore.QWebStoreServiceConsts.Context;

namespace Vrelworks.Framework.Services.QWebStore;

/// <content>Handles visits to the web store that start in the game.</content>
public sealed partial class QWebStoreServiceInternal
{
    private bool _isProcessInDirectAuth;
    private bool _isProcessInDirectCheckout;

    public event EventHandler<QWebStoreDirectAuthProcessFailedEventArgs>? OnDirectAuthenticationProcessFailed;

    public void DirectAuthentication(string landing, Action<bool>? completer) =>
        DirectAuthenticationAsync(landing).ContinueOnMainThread(logger, completer);

    public void DirectCheckout(string productId, string? checkoutKey, Action<bool>? completer) =>
        DirectCheckoutInternalAsync(productId, checkoutKey, isWebview: false).ContinueOnMainThread(logger, completer);

    public void DirectCheckoutWebview(string productId, string? checkoutKey, object? loadingPrefab, Action<bool>? completer) =>
        DirectCheckoutWebviewAsync(productId, checkoutKey, loadingPrefab).ContinueOnMainThread(logger, completer);

    private async Task DirectAuthenticationAsync(string landing)
    {
        if (_isProcessInDirectAuth)
        {
            logger.Warn("DirectAuthentication is in the process");
            return;
        }

        Validate(preInitValidation: false);
        if (string.IsNullOrEmpty(landing))
        {
            FailDirectAuthProcess(url: "", "Missing parameter: landing");
            return;
        }

        var link = "";
        _isProcessInDirectAuth = true;
        try
        {
            if (await GetStoreUrlAndToken() is { } store)
            {
                link = StoreLink.CreateLandingLink(store.Url, landing, store.Token);
                OpenInBrowser(link);
            }
        }
        catch (Exception e)
        {
            FailDirectAuthProcess(link, "There is an error in DirectAuthentication process: " + e.Message, e);
        }
        finally
        {
            _isProcessInDirectAuth = false;
        }
    }

    private async Task DirectCheckoutWebviewAsync(string productId, string? checkoutKey, object? loadingPrefab)
    {
        _webViewCheckout?.ShowLoadingPrefab(loadingPrefab);
        var isOpening = false;
        try
        {
            isOpening = await DirectCheckoutInternalAsync(productId, checkoutKey, isWebview: true);
        }
        finally
        {
            if (!isOpening)
            {
                _webViewCheckout?.CleanupLoadingPrefab();
            }
        }
    }

    /// <summary>Opens a checkout. Returns true if it has opened, or if another one is already being opened.</summary>
    private async Task<bool> DirectCheckoutInternalAsync(string productId, string? checkoutKey, bool isWebview)
    {
        if (_isProcessInDirectCheckout)
        {
            logger.Warn("DirectCheckout is currently in progress");
            return true;
        }

        Validate(preInitValidation: false);
        if (string.IsNullOrEmpty(productId))
        {
            FailDirectAuthProcess(url: "", "Missing parameter: landing or productId");
            return false;
        }

        var link = "";
        _isProcessInDirectCheckout = true;
        try
        {
            if (await GetStoreUrlAndToken() is { } store)
            {
                link = StoreLink.CreateCheckoutLink(store.Url, productId, checkoutKey, isWebview, store.Token);
                OpenCheckout(link, isWebview);
                return true;
            }
        }
        catch (Exception e)
        {
            FailDirectAuthProcess(link, "There is an error in DirectCheckout process: " + e.Message, e);
        }
        finally
        {
            _isProcessInDirectCheckout = false;
        }

        return false;
    }

    private void OpenCheckout(string link, bool isWebview)
    {
        if (!isWebview)
        {
            OpenInBrowser(link);
            return;
        }

        if (_webViewCheckout == null)
        {
            throw CreateConfigurationException(nameof(_webViewCheckout), "WebView checkout implementation is required for webview operations");
        }

        _webViewCheckout.OpenWebview(link);
    }

    /// <summary>
    /// Returns the URL of the web store and the player's token. If one of them is missing, reports the failure and returns null.
    /// </summary>
    private async Task<(string Url, string Token)?> GetStoreUrlAndToken()
    {
        if (StoreLink.GetStoreUrl(_context!.GetData(Name, KeyDirectAuthLink)) is not { } url)
        {
            FailDirectAuthProcess(url: "", "DirectAuthLink is not configured via Context.");
            return null;
        }

        // The store must show the player's current data, not the data from the last visit.
        _playerDataCache = null;
        var (_, token) = await GetQJwtTokenAndQidAsync();
        if (token == null)
        {
            FailDirectAuthProcess(url: "", "QJwtToken retrieval has failed.");
            return null;
        }

        return (url, token.GetAuthorizationHeaderValue());
    }

    private void FailDirectAuthProcess(string url, string errorMessage, Exception? error = null)
    {
        logger.Error(errorMessage, error == null ? [] : [error]);
        SafeInvoker.Raise(OnDirectAuthenticationProcessFailed, this, new QWebStoreDirectAuthProcessFailedEventArgs(url));
    }
}
