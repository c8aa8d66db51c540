/*
 * Presents the web store to the game and leaves the work to QWebStoreServiceInternal. The
 * constructor creates _internal, so event handlers can be attached at once, but the other calls
 * need Start, which supplies the services and then initializes it. The public methods pass their
 * arguments on and fill in null for the callbacks that the game does not get. Results therefore
 * reach the game through the events.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.QWebStore;

/// <inheritdoc cref="IQWebStoreService"/>
public sealed class QWebStoreService : AbstractService, IQWebStoreService, IDisposable
{
    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    /// <summary>The analytics service. It is required because the data for the web store contains the analytics session.</summary>
    [ServiceDependency(typeof(IAnalyticsService))]
    internal readonly IAnalyticsService? _analyticsService = null;

    private readonly QWebStoreServiceInternal _internal;

    public QWebStoreService(IPlayerDataProvider playerDataProvider)
        : base(new QWebStoreServiceContextDef())
    {
        ArgumentNullException.ThrowIfNull(playerDataProvider);
        // Created here and not in Start, because the event accessors below use it as soon as a
        // handler is added.
        _internal = new QWebStoreServiceInternal(playerDataProvider);
    }

    /// <summary>
    /// Handlers are stored in _internal, which raises the event with itself as the sender, not this
    /// service.
    /// </summary>
    public event EventHandler<QWebStoreDeepLinkProcessFailedEventArgs>? OnDeepLinkProcessFailed
    {
        add => _internal.OnDeepLinkProcessFailed += value;
        remove => _internal.OnDeepLinkProcessFailed -= value;
    }

    public event EventHandler<QWebStoreDeepLinkReceivedEventArgs>? OnDeepLinkReceived
    {
        add => _internal.OnDeepLinkReceived += value;
        remove => _internal.OnDeepLinkReceived -= value;
    }

    public event EventHandler<QWebStoreDirectAuthProcessFailedEventArgs>? OnDirectAuthenticationProcessFailed
    {
        add => _internal.OnDirectAuthenticationProcessFailed += value;
        remove => _internal.OnDirectAuthenticationProcessFailed -= value;
    }

    public event EventHandler? OnWebviewClosed
    {
        add => _internal.OnWebviewClosed += value;
        remove => _internal.OnWebviewClosed -= value;
    }

    public void Awake()
    {
    }

    public void Start()
    {
        var proxyService = ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>();
        var qidService = ServiceUtils.LoadDependency<IQidService, QidService>();
        _internal.SetContext(Settings.GetInstance());
        _internal.SetQH4ProxyService(proxyService);
        _internal.SetQidService(qidService);
        _internal.SetUserService(_userService);
        _internal.SetWebViewCheckout(new WebViewCheckout());
        // Comes after the setters, so that initialization finds the context and the services in
        // place.
        _internal.Initialize();
    }

    public void Destroy()
    {
    }

    /// <summary>
    /// Cleanup of _internal runs through here; Destroy does nothing.
    /// </summary>
    public void Dispose() => _internal.Dispose();

    public void SetCloudQid(string? cloudQid) => _internal.SetCloudQid(cloudQid);

    /// <summary>
    /// Not a pure query: the call also tells _internal that the game is ready to receive
    /// OnDeepLinkReceived.
    /// </summary>
    public bool HasPendingDeepLink() => _internal.HasPendingDeepLink();

    /// <summary>
    /// With onlyOnce false, a failed link may come back in OnDeepLinkProcessFailed with a token for
    /// another attempt.
    /// </summary>
    public void ProcessPendingDeepLink() => _internal.ProcessPendingDeepLink(completer: null, onlyOnce: false);

    public string? GetPendingDeepLinkUrl() => _internal.GetPendingDeepLinkUrl();

    public void DirectAuthentication(string landing) => _internal.DirectAuthentication(landing, null);

    public void DirectCheckout(string productId, string? checkoutKey) => _internal.DirectCheckout(productId, checkoutKey, null);

    public void DirectCheckoutWebview(string productId, string? checkoutKey, object? loadingPrefab) =>
        _internal.DirectCheckoutWebview(productId, checkoutKey, loadingPrefab, null);
}
