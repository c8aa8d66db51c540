using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>
/// Leads the player to the studio's web store, signed in, and back. What he buys there comes as gifts of the source "WEB_STORE".
/// </summary>
public interface IQWebStoreService : IService
{
    event EventHandler<QWebStoreDeepLinkProcessFailedEventArgs>? OnDeepLinkProcessFailed;

    event EventHandler<QWebStoreDeepLinkReceivedEventArgs>? OnDeepLinkReceived;

    /// <summary>Raised when a visit fails that the game began, a checkout too.</summary>
    event EventHandler<QWebStoreDirectAuthProcessFailedEventArgs>? OnDirectAuthenticationProcessFailed;

    /// <summary>Raised once for each checkout that was open inside the game.</summary>
    event EventHandler? OnWebviewClosed;

    void SetCloudQid(string? cloudQid);

    bool HasPendingDeepLink();

    void ProcessPendingDeepLink();

    string? GetPendingDeepLinkUrl();

    /// <summary>Opens a page of the web store in the browser.</summary>
    void DirectAuthentication(string landing);

    /// <summary>Opens the checkout of a product in the browser.</summary>
    void DirectCheckout(string productId, string? checkoutKey);

    /// <summary>Opens the checkout of a product inside the game.</summary>
    /// <param name="loadingPrefab">A template of a scene object, shown until the page is there.</param>
    void DirectCheckoutWebview(string productId, string? checkoutKey, object? loadingPrefab);
}
