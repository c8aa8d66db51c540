using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>
/// Opens the studio's web store with the player signed in, and handles links back to the game. Purchases arrive as gifts with the source
/// "WEB_STORE".
/// </summary>
public interface IQWebStoreService : IService
{
    event EventHandler<QWebStoreDeepLinkProcessFailedEventArgs>? OnDeepLinkProcessFailed;

    event EventHandler<QWebStoreDeepLinkReceivedEventArgs>? OnDeepLinkReceived;

    /// <summary>Raised when the game could not open the web store or a checkout.</summary>
    event EventHandler<QWebStoreDirectAuthProcessFailedEventArgs>? OnDirectAuthenticationProcessFailed;

    /// <summary>Raised once for each checkout inside the game, when it has closed.</summary>
    event EventHandler? OnWebviewClosed;

    void SetCloudQid(string? cloudQid);

    bool HasPendingDeepLink();

    void ProcessPendingDeepLink();

    string? GetPendingDeepLinkUrl();

    /// <summary>Opens a page of the web store in the browser, with the player signed in.</summary>
    /// <param name="landing">The path of the page in the web store.</param>
    void DirectAuthentication(string landing);

    /// <summary>Opens the checkout of a product in the browser.</summary>
    void DirectCheckout(string productId, string? checkoutKey);

    /// <summary>Opens the checkout of a product in a web view inside the game.</summary>
    /// <param name="loadingPrefab">The template of a scene object that is shown until the page has loaded.</param>
    void DirectCheckoutWebview(string productId, string? checkoutKey, object? loadingPrefab);
}
