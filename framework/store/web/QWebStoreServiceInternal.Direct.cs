using Vrelworks.Framework.Core.Threading;
using static Vrelworks.Framework.Services.QWebStore.QWebStoreServiceConsts.Context;

namespace Vrelworks.Framework.Services.QWebStore;

/// <content>Visits that begin in the game.</content>
public sealed partial class QWebStoreServiceInternal
{
    private bool _isProcessInDirectAuth;
    private bool _isProcessInDirectCheckout;

    public event EventHandler<QWebStoreDirectAuthProcessFailedEventArgs>? OnDirectAuthenticationProcessFailed;

    public void DirectAuthentication(string landing, Action<bool>? completer) =>
        DirectAuthenticationAsync(landing).ContinueOnMainThread(logger, completer);

    public void DirectCheckout(string productId, string? checkoutKey, Action<bool>? completer) =>
        DirectCheckoutInternalAsync(productId, checkoutKey, false).ContinueOnMainThread(logger, completer);

    public void DirectCheckoutWebview(string productId, string? checkoutKey, object? loadingPrefab, Action<bool>? completer) =>
        DirectCheckoutWebviewAsync(productId, checkoutKey, loadingPrefab).ContinueOnMainThread(logger, completer);

    private async Task DirectAuthenticationAsync(string landing)
    {
        if (_isProcessInDirectAuth)
        {
            logger.Warn("DirectAuthentication is in the process");
            return;
        }

        Validate(false);
        if (string.IsNullOrEmpty(landing))
        {
            FailDirectAuthProcess("", "Missing parameter: landing");
            return;
        }

        var link = "";
        _isProcessInDirectAuth = true;
        try
        {
            if (await FindWay() is var (address, token))
            {
                link = StoreLink.ToLanding(address, landing, token);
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
        var isUnderWay = false;
        try
        {
            isUnderWay = await DirectCheckoutInternalAsync(productId, checkoutKey, true);
        }
        finally
        {
            if (!isUnderWay)
            {
                _webViewCheckout?.CleanupLoadingPrefab();
            }
        }
    }

    /// <summary>Whether a checkout has opened, or another one is about to.</summary>
    private async Task<bool> DirectCheckoutInternalAsync(string productId, string? checkoutKey, bool isWebview)
    {
        if (_isProcessInDirectCheckout)
        {
            logger.Warn("DirectCheckout is currently in progress");
            return true;
        }

        Validate(false);
        if (string.IsNullOrEmpty(productId))
        {
            FailDirectAuthProcess("", "Missing parameter: landing or productId");
            return false;
        }

        var link = "";
        _isProcessInDirectCheckout = true;
        try
        {
            if (await FindWay() is var (address, token))
            {
                link = StoreLink.ToCheckout(address, productId, checkoutKey, isWebview, token);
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

        var checkout = _webViewCheckout
            ?? throw Unconfigured(nameof(_webViewCheckout), "WebView checkout implementation is required for webview operations");
        checkout.OpenWebview(link);
    }

    /// <summary>The address of the web store and the token for it. None, once that is reported, when one of them is missing.</summary>
    private async Task<(string Address, string Token)?> FindWay()
    {
        if (StoreLink.BaseOf(_context!.GetData(Name, KeyDirectAuthLink)) is not { } address)
        {
            FailDirectAuthProcess("", "DirectAuthLink is not configured via Context.");
            return null;
        }

        // The store shows what the player has now, not what he had at his last visit.
        _playerDataCache = null;
        var (_, token) = await GetQJwtTokenAndQidAsync();
        if (token == null)
        {
            FailDirectAuthProcess("", "QJwtToken retrieval has failed.");
            return null;
        }

        return (address, token.GetAuthorizationHeaderValue());
    }

    private void FailDirectAuthProcess(string url, string message, Exception? error = null)
    {
        logger.Error(message, error == null ? [] : [error]);
        Raise(OnDirectAuthenticationProcessFailed, new QWebStoreDirectAuthProcessFailedEventArgs(url));
    }
}
