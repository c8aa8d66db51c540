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

/// <summary>The current step in the processing of a deep link.</summary>
public enum DeepLinkProgressState
{
    None = 0,
    StoreOpen = 1,
    ReturnStore = 2,
}

/// <summary>Opens the web store and handles its deep links. Must be used on the main thread.</summary>
public sealed partial class QWebStoreServiceInternal : URApiInternalAbstract, IDisposable
{
    private readonly IPlayerDataProvider? _playerDataProvider;
    private readonly IPlatformLayer _platformLayer = new NexoPlatformLayer();

    private Settings? _context;
    private IQidService? _qidService;
    private IQH4ProxyService? _qh4ProxyService;
    private IUserService? _userService;
    private IWebViewCheckout? _webViewCheckout;
    private CRMStateListenerService? _crmStateListenerService;
    private CRMStateListenerService.Controller? _serviceStateController;

    private DeepLinkProgressState _deepLinkProgressState;
    private string? _quenzaAppId;
    private string[]? _deepLinks;

    /// <param name="playerDataProvider">If null, <see cref="Initialize"/> throws an exception.</param>
    public QWebStoreServiceInternal(IPlayerDataProvider? playerDataProvider) => _playerDataProvider = playerDataProvider;

    public event EventHandler? OnWebviewClosed;

    public void SetContext(Settings? context) => _context = context;

    public void SetQidService(IQidService? qidService) => _qidService = qidService;

    public void SetQH4ProxyService(IQH4ProxyService? proxyService) => _qh4ProxyService = proxyService;

    public void SetUserService(IUserService? userService) => _userService = userService;

    public void SetWebViewCheckout(IWebViewCheckout? webViewCheckout) => _webViewCheckout = webViewCheckout;

    public void Initialize()
    {
        Validate(preInitValidation: true);
        var appId = _context!.GetData(Name, KeyQuenzaAppId)?.ToString()?.Trim();
        _quenzaAppId = string.IsNullOrEmpty(appId) ? null : appId;
        _deepLinks = _context.GetData(Name, KeyHosts) as string[];
        _skipDeepLinkReceivedEventUntilFirstPublicApiCall =
            _context.GetData(Name, KeyDoNotInvokeDeepLinkReceivedEventUntilPublicServiceApiCall) is true;
        SetKorvaneId();
        _qidService!.OnChanged += HandleQidChanged;
        if (_webViewCheckout != null)
        {
            _webViewCheckout.Initialize();
            _webViewCheckout.OnWebviewClosed += HandleWebviewClosed;
        }

        _crmStateListenerService = ServiceUtils.LoadDependency<CRMStateListenerService, CRMStateListenerService>();
        _serviceStateController = _crmStateListenerService.RegisterSourceType(
            CRMServiceConsts.SourceType.WebStore, () => SetProgressState(DeepLinkProgressState.None));
        Validate(preInitValidation: false);
        if (!_skipDeepLinkReceivedEventUntilFirstPublicApiCall)
        {
            _serviceStateController.Enable();
        }

        // This must be the last step, because a listener may process the first link immediately.
        StartReceivingDeepLinks();
    }

    public void Dispose()
    {
        _serviceStateController?.Disable();
        _qidService?.OnChanged -= HandleQidChanged;
        _webViewCheckout?.OnWebviewClosed -= HandleWebviewClosed;
        _webViewCheckout?.Dispose();
        _platformLayer.OnDeepLinkReceived -= AcceptDeepLink;
        _platformLayer.Dispose();
    }

    private static VXException CreateConfigurationException(string setting, string reason) =>
        VXExceptionHelper.CreateException(VXCoreErrors.SdkNotConfiguredProperlyToRun, reason, [setting]);

    /// <summary>Throws an exception if a required service or setting is missing.</summary>
    /// <param name="preInitValidation">Whether to skip the values that are set only during the initialization.</param>
    private void Validate(bool preInitValidation)
    {
        ServiceUtils.CheckPreloadedDependency(_userService);
        ServiceUtils.CheckPreloadedDependency(_qh4ProxyService);
        ServiceUtils.CheckPreloadedDependency(_qidService);
        if (_context == null)
        {
            throw CreateConfigurationException("Context", "Context is required");
        }

        if (_playerDataProvider == null)
        {
            throw CreateConfigurationException(nameof(_playerDataProvider), "Player Data Provider is required");
        }

        if (preInitValidation)
        {
            return;
        }

        if (_quenzaAppId == null)
        {
            throw CreateConfigurationException(KeyQuenzaAppId, "Quenza App Id is not configured via Context.");
        }

        if (_deepLinks is not { Length: > 0 })
        {
            throw CreateConfigurationException(KeyHosts, "DeepLinks are not configured via Context.");
        }

        if (_serviceStateController == null)
        {
            throw CreateConfigurationException(nameof(_serviceStateController), "Service state controller is required");
        }
    }

    /// <summary>
    /// Sets the current step in the processing of a deep link. Also stops the collection of gifts while a link is opening the web store.
    /// </summary>
    private void SetProgressState(DeepLinkProgressState state)
    {
        if (state == _deepLinkProgressState)
        {
            return;
        }

        _deepLinkProgressState = state;
        Validate(preInitValidation: false);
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

    /// <summary>
    /// Collects the purchased gifts. This normally happens when the game resumes, but a checkout inside the game does not pause it.
    /// </summary>
    private void HandleWebviewClosed(object? sender, EventArgs args)
    {
        SafeInvoker.Raise(OnWebviewClosed, sender);
        _crmStateListenerService!.CollectGifts();
    }

    /// <summary>Opens a link in the browser. The link contains the player's token and must not be logged.</summary>
    private void OpenInBrowser(string link)
    {
        if (!_platformLayer.OpenURL(link))
        {
            throw new InvalidOperationException("The browser could not open the link.");
        }
    }
}
