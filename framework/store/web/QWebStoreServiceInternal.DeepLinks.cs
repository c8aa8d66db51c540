using System.Collections.Specialized;
using Nexo;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Services.CRM;
using static Vrelworks.Framework.Services.QWebStore.QWebStoreServiceConsts.Context;
using static Vrelworks.Framework.Services.QWebStore.QWebStoreServiceConsts.WebStorePrefix;

namespace Vrelworks.Framework.Services.QWebStore;

/// <content>Links that come from outside: those that ask for a visit, and those that end one.</content>
public sealed partial class QWebStoreServiceInternal
{
    private readonly string[] _defaultWhiteListedUrlRedirectParameters = ["utm_source", "meta"];

    private DeepLinkUrlWrapper? _pendingDeepLinkUrlWrapper;
    private bool _skipDeepLinkReceivedEventUntilFirstPublicApiCall;
    private bool _readyForReceivedEvent;

    public event EventHandler<QWebStoreDeepLinkProcessFailedEventArgs>? OnDeepLinkProcessFailed;

    public event EventHandler<QWebStoreDeepLinkReceivedEventArgs>? OnDeepLinkReceived;

    public bool HasPendingDeepLink()
    {
        SetReadyForDeepLinkReceivedEvent();
        return _pendingDeepLinkUrlWrapper != null;
    }

    public string? GetPendingDeepLinkUrl()
    {
        SetReadyForDeepLinkReceivedEvent();
        return _pendingDeepLinkUrlWrapper?.Url;
    }

    /// <param name="completer">Told whether the link was followed without an error.</param>
    /// <param name="onlyOnce">Whether a failure ends it, instead of offering another try.</param>
    public void ProcessPendingDeepLink(Action<bool>? completer, bool onlyOnce)
    {
        SetReadyForDeepLinkReceivedEvent();
        if (GetPendingLinkAndReset() is { } link)
        {
            ProcessDeepLink(link, completer, onlyOnce);
        }
        else
        {
            logger.Debug("No pending deep link at the moment.");
            completer?.Invoke(false);
        }
    }

    public void ProcessDeepLink(DeepLinkUrlWrapper urlWrapper, Action<bool>? completer, bool retryOnce) =>
        ProcessDeepLinkAsync(urlWrapper, retryOnce).ContinueOnMainThread(logger, completer);

    public DeepLinkUrlWrapper? GetPendingLinkAndReset()
    {
        var link = _pendingDeepLinkUrlWrapper;
        _pendingDeepLinkUrlWrapper = null;
        return link;
    }

    public bool CanInvokeDeepLinkReceivedEvent() => !_skipDeepLinkReceivedEventUntilFirstPublicApiCall || _readyForReceivedEvent;

    /// <param name="skipEventInvokeChecks">Changes nothing.</param>
    public void AcceptDeepLink(string? url, bool isSimulation, bool skipEventInvokeChecks)
    {
        if (StoreLink.Read(url, _deepLinks) == null)
        {
            logger.Warn("DeepLink cannot be added to be process due to empty string for WebStore.");
            return;
        }

        EnqueueDeepLink(url!, isSimulation);
        if (!CanInvokeDeepLinkReceivedEvent())
        {
            logger.Debug("WebStore has skipped the deep link until a public service api call due to Context option.");
        }
        else if (GetPendingLinkAndReset() is { } link && OnDeepLinkReceived != null)
        {
            Raise(OnDeepLinkReceived, new QWebStoreDeepLinkReceivedEventArgs(link, new QWebStoreDeepLinkProcessToken(this, link)));
        }
    }

    /// <summary>Lets a link wait until it is followed. There is room for one.</summary>
    internal void EnqueueDeepLink(string url, bool isSimulation)
    {
        _pendingDeepLinkUrlWrapper = new DeepLinkUrlWrapper(url, isSimulation);
        logger.Debug("Added a Deep Link in pending state for WebStore: " + SecretMask.Address(url));
    }

    private void ConnectPlatform()
    {
        _platformLayer.Initialize();
        _platformLayer.OnDeepLinkReceived += AcceptDeepLink;
        if (_platformLayer.GetColdBootDeepLink() is { Length: > 0 } first)
        {
            AcceptDeepLink(first, false, false);
        }
    }

    private void AcceptDeepLink(object? sender, PlatformLayerDeepLinkReceivedEventArgs args) => AcceptDeepLink(args.Url, false, false);

    private void SetReadyForDeepLinkReceivedEvent()
    {
        if (!CanInvokeDeepLinkReceivedEvent())
        {
            _readyForReceivedEvent = true;
            logger.Debug("From now on, OnDeepLinkReceived event will get invoked.");
            _serviceStateController?.Enable();
        }
    }

    private async Task ProcessDeepLinkAsync(DeepLinkUrlWrapper urlWrapper, bool retryOnce)
    {
        logger.Debug("DeepLink Processing Url: {0}", urlWrapper);
        var canRecover = false;
        try
        {
            Validate(false);
            if (StoreLink.Read(urlWrapper.Url, _deepLinks) is not { } link)
            {
                logger.Debug("DeepLink url is not found in the handling list for WebStore.");
            }
            else if (StoreLink.IsFor(link, StoreOpen, _quenzaAppId!))
            {
                SetProgressState(DeepLinkProgressState.StoreOpen);
                var query = StoreLink.QueryOf(link);
                canRecover = !retryOnce && !string.IsNullOrEmpty(query["qv"]) && !string.IsNullOrEmpty(query["duuid"]);
                if (await OpenStoreAsync(link, query) is { } failure)
                {
                    FailDeepLinkProcess(urlWrapper, failure, null, canRecover);
                }
            }
            else if (StoreLink.IsFor(link, ReturnStore, _quenzaAppId!))
            {
                logger.Debug("Return store is handled");
                SetProgressState(DeepLinkProgressState.ReturnStore);
                CheckPurchaseReceived(() => SetProgressState(DeepLinkProgressState.None), urlWrapper.IsSimulation);
            }
            else
            {
                logger.Warn("Ignoring unrecognized URL: {0}", urlWrapper);
            }
        }
        catch (Exception e)
        {
            FailDeepLinkProcess(urlWrapper, $"Error processing deep link URL: {urlWrapper}\n Message:{e.Message}", e, canRecover);
        }
    }

    /// <summary>Opens the web store for the player, or says why not.</summary>
    private async Task<string?> OpenStoreAsync(Uri link, NameValueCollection query)
    {
        var (trackingId, deviceId) = (query["qv"], query["duuid"]);
        if (string.IsNullOrEmpty(trackingId))
        {
            return "Unrecoverable error. Missing parameter: trackID";
        }

        if (string.IsNullOrEmpty(deviceId))
        {
            return "Unrecoverable error. Missing parameter: duuid";
        }

        var (qid, token) = await GetQJwtTokenAndQidAsync();
        if (token == null)
        {
            return "QJwtToken retrieval has failed.";
        }

        if (string.IsNullOrEmpty(qid))
        {
            return "Qid retrieval has failed.";
        }

        var place = FetchLocalizationInfo();
        var redirected = _defaultWhiteListedUrlRedirectParameters
            .Concat(_context!.GetData(Name, KeyWhiteListedUrlRedirectParameters) as IEnumerable<string> ?? [])
            .Where(name => query[name] != null);
        IEnumerable<string> fields =
        [
            StoreLink.Field("player_id", qid),
            StoreLink.Field("locale", place.Locale),
            StoreLink.Field("currency", place.Iso3Currency),
            StoreLink.Field("country_of_purchase", place.Iso3CountryCode),
            StoreLink.Field("qv", trackingId),
            StoreLink.Field("duuid", deviceId),
            StoreLink.Field("token", token.GetAuthorizationHeaderValue()),
            .. redirected.Select(name => StoreLink.Field(name, query[name])),
        ];
        SetProgressState(DeepLinkProgressState.None);
        OpenInBrowser(StoreLink.ToHostOf(link, string.Join('&', fields)));
        return null;
    }

    private void FailDeepLinkProcess(DeepLinkUrlWrapper urlWrapper, string message, Exception? error, bool canRecover)
    {
        SetProgressState(DeepLinkProgressState.None);
        logger.Error(message, error == null ? [] : [error]);
        if (OnDeepLinkProcessFailed != null)
        {
            var retryToken = canRecover ? new QWebStoreDeepLinkRetryToken(this, urlWrapper) : null;
            Raise(OnDeepLinkProcessFailed, new QWebStoreDeepLinkProcessFailedEventArgs(urlWrapper, retryToken));
        }
    }

    /// <summary>What was bought comes as gifts when the game resumes. A made-up visit brings some of its own.</summary>
    private void CheckPurchaseReceived(Action completer, bool isSimulation)
    {
        if (isSimulation && _context!.TryGet(
            CRMServiceConsts.Context.Name, CRMServiceConsts.Context.KeyRedeemGiftImplementation, out ICRMServiceRedeemGift? game))
        {
            game!.CompleteRedeem([
                Gift("15102", 1, "golemix_webstore_item1"),
                Gift("15103", 3, "golemix_webstore_item2"),
                Gift("15104", 2, "golemix_webstore_item3"),
            ]);
        }

        completer();

        static RedeemGiftData Gift(string id, int amount, string product) => new()
        {
            id = id,
            amount = amount,
            product = product,
            status = CRMServiceConsts.Api.RedeemGiftStatus.Waiting,
            sourceType = CRMServiceConsts.SourceType.WebStore,
        };
    }
}
