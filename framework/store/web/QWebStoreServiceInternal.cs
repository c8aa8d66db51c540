using Nexo;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.CRM;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using static Vrelworks.Framework.Services.QWebStore.QWebStoreServiceConsts.Context;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>How far the player is on the way that a link has begun.</summary>
public enum DeepLinkProgressState
{
    None = 0,
    StoreOpen = 1,
    ReturnStore = 2,
}

/// <summary>Knows the way to the web store. Main thread only.</summary>
public sealed partial class QWebStoreServiceInternal : URApiInternalAbstract, IDisposable
{
    private readonly IPlayerDataProvider? _playerDataProvider;
    private readonly IPlatformLayer _platformLayer = new NexoPlatformLayer();

    private Settings? _context;
    private IQidService? _qidService;
    private IQH4ProxyService? _qh4ProxyService;
    private IUserService? _userService;
    private IWebViewCheckout? _webViewCheckout;
    private CRMStateListenerService? _gifts;
    private CRMStateListenerService.Controller? _serviceStateController;

    private DeepLinkProgressState _deepLinkProgressState;
    private string? _quenzaAppId;
    private string[]? _deepLinks;

    /// <param name="playerDataProvider">Without one, nothing can be initialized.</param>
    public QWebStoreServiceInternal(IPlayerDataProvider? playerDataProvider) => _playerDataProvider = playerDataProvider;

    public event EventHandler? OnWebviewClosed;

    public void SetContext(Settings? context) => _context = context;

    public void SetQidService(IQidService? qidService) => _qidService = qidService;

    public void SetQH4ProxyService(IQH4ProxyService? proxyService) => _qh4ProxyService = proxyService;

    public void SetUserService(IUserService? userService) => _userService = userService;

    public void SetWebViewCheckout(IWebViewCheckout? webViewCheckout) => _webViewCheckout = webViewCheckout;

    public void Initialize()
    {
        Validate(true);
        _quenzaAppId = _context!.GetData(Name, KeyQuenzaAppId)?.ToString()?.Trim() is { Length: > 0 } appId ? appId : null;
        _deepLinks = _context.GetData(Name, KeyHosts) as string[];
        _skipDeepLinkReceivedEventUntilFirstPublicApiCall =
            _context.GetData(Name, KeyDoNotInvokeDeepLinkReceivedEventUntilPublicServiceApiCall) is true;
        SetKorvaneId();
        _qidService!.OnChanged += FollowPlayer;
        if (_webViewCheckout != null)
        {
            _webViewCheckout.Initialize();
            _webViewCheckout.OnWebviewClosed += HandleWebviewClosed;
        }

        _gifts = ServiceUtils.LoadDependency<CRMStateListenerService, CRMStateListenerService>();
        _serviceStateController = _gifts.RegisterSourceType(
            CRMServiceConsts.SourceType.WebStore, () => SetProgressState(DeepLinkProgressState.None));
        Validate(false);
        if (!_skipDeepLinkReceivedEventUntilFirstPublicApiCall)
        {
            _serviceStateController.Enable();
        }

        // Last, because a listener may follow the first link at once.
        ConnectPlatform();
    }

    public void Dispose()
    {
        _serviceStateController?.Disable();
        _qidService?.OnChanged -= FollowPlayer;
        _webViewCheckout?.OnWebviewClosed -= HandleWebviewClosed;
        _webViewCheckout?.Dispose();
        _platformLayer.OnDeepLinkReceived -= AcceptDeepLink;
        _platformLayer.Dispose();
    }

    private static VXException Unconfigured(string what, string reason) =>
        VXExceptionHelper.CreateException(VXCoreErrors.SdkNotConfiguredProperlyToRun, reason, [what]);

    private void Validate(bool preInitValidation)
    {
        ServiceUtils.CheckPreloadedDependency(_userService);
        ServiceUtils.CheckPreloadedDependency(_qh4ProxyService);
        ServiceUtils.CheckPreloadedDependency(_qidService);
        if (_context == null)
        {
            throw Unconfigured("Context", "Context is required");
        }

        if (_playerDataProvider == null)
        {
            throw Unconfigured(nameof(_playerDataProvider), "Player Data Provider is required");
        }

        if (preInitValidation)
        {
            return;
        }

        if (_quenzaAppId == null)
        {
            throw Unconfigured(KeyQuenzaAppId, "Quenza App Id is not configured via Context.");
        }

        if (_deepLinks is not { Length: > 0 })
        {
            throw Unconfigured(KeyHosts, "DeepLinks are not configured via Context.");
        }

        if (_serviceStateController == null)
        {
            throw Unconfigured(nameof(_serviceStateController), "Service state controller is required");
        }
    }

    /// <summary>No gifts are collected while a link leads the player to the web store.</summary>
    private void SetProgressState(DeepLinkProgressState state)
    {
        if (state == _deepLinkProgressState)
        {
            return;
        }

        _deepLinkProgressState = state;
        Validate(false);
        if (state == DeepLinkProgressState.StoreOpen)
        {
            _serviceStateController!.Disable();
        }
        else
        {
            _serviceStateController!.Enable();
        }

        if (state == DeepLinkProgressState.None)
        {
            _playerDataCache = null;
            logger.Debug("DeepLinkProgressState has changed to: {0} and caches are revoked.", state);
        }
        else
        {
            logger.Debug("DeepLinkProgressState has changed to: {0}", state);
        }
    }

    /// <summary>Nothing was paused, so nobody else looks for what was bought.</summary>
    private void HandleWebviewClosed(object? sender, EventArgs args)
    {
        Guard.Raise(OnWebviewClosed, sender);

        _gifts!.Collect();
    }

    private void Raise<T>(EventHandler<T>? listeners, T args)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            Guard.Run(() => listener(this, args));
        }
    }

    /// <summary>Opens a link that holds the player's token.</summary>
    private void OpenInBrowser(string link)
    {
        if (!_platformLayer.OpenURL(link))
        {
            throw new InvalidOperationException("The browser does not open the link.");
        }
    }
}
