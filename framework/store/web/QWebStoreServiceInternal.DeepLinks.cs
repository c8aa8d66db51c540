/*
 * Receives links from the platform, keeps at most one waiting, and acts on it when asked.
 * AcceptDeepLink stores a link that passes the filter, then leaves it for ProcessPendingDeepLink
 * or announces it with a process token. ProcessDeepLinkAsync chooses by path between opening the
 * web store with the player signed in and completing a return visit. Its failures go through
 * FailDeepLinkProcess, which resets the progress state and may offer a retry. The public calls
 * about pending links also unlock the received event, so they change state.
 */
using System.Collections.Specialized;
using Nexo;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Services.CRM;
using static Vrelworks.Framework.Services.QWebStore.QWebStoreServiceConsts.Context;
using static Vrelworks.Framework.Services.QWebStore.QWebStoreServiceConsts.WebStorePrefix;

namespace Vrelworks.Framework.Services.QWebStore;

/// <content>Handles deep links that open the web store or return from it.</content>
public sealed partial class QWebStoreServiceInternal
{
    /// <summary>
    /// Query parameters that are copied from the incoming link to the sign-in link if present. The
    /// context can add more names.
    /// </summary>
    private readonly string[] _defaultWhiteListedUrlRedirectParameters = ["utm_source", "meta"];

    /// <summary>
    /// The one link that waits for processing, or null. A newer link replaces it.
    /// </summary>
    private DeepLinkUrlWrapper? _pendingDeepLinkUrlWrapper;
    /// <summary>
    /// If true, incoming links wait silently until _readyForReceivedEvent is set.
    /// </summary>
    private bool _skipDeepLinkReceivedEventUntilFirstPublicApiCall;
    private bool _readyForReceivedEvent;

    public event EventHandler<QWebStoreDeepLinkProcessFailedEventArgs>? OnDeepLinkProcessFailed;

    public event EventHandler<QWebStoreDeepLinkReceivedEventArgs>? OnDeepLinkReceived;

    public bool HasPendingDeepLink()
    {
        SetReadyForDeepLinkReceivedEvent();
        return _pendingDeepLinkUrlWrapper != null;
    }

    /// <summary>
    /// Leaves the link pending, unlike ProcessPendingDeepLink, which takes it out.
    /// </summary>
    public string? GetPendingDeepLinkUrl()
    {
        SetReadyForDeepLinkReceivedEvent();
        return _pendingDeepLinkUrlWrapper?.Url;
    }

    /// <param name="completer">Receives false if no link is pending, otherwise true, even if the link could not be processed.</param>
    /// <param name="onlyOnce">Whether to offer no retry after a failure.</param>
    public void ProcessPendingDeepLink(Action<bool>? completer, bool onlyOnce)
    {
        SetReadyForDeepLinkReceivedEvent();
        // Taking the link out before processing prevents a second call from handling it again.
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

    /// <summary>
    /// ProcessDeepLinkAsync catches its own exceptions, so the completer cannot reveal a failure;
    /// OnDeepLinkProcessFailed does.
    /// </summary>
    public void ProcessDeepLink(DeepLinkUrlWrapper urlWrapper, Action<bool>? completer, bool retryOnce) =>
        ProcessDeepLinkAsync(urlWrapper, retryOnce).ContinueOnMainThread(logger, completer);

    public DeepLinkUrlWrapper? GetPendingLinkAndReset()
    {
        var link = _pendingDeepLinkUrlWrapper;
        _pendingDeepLinkUrlWrapper = null;
        return link;
    }

    /// <summary>
    /// Example: with the skip option on, this is false until the first public call about pending
    /// links and true afterwards. With the option off, it is true from the start.
    /// </summary>
    public bool CanInvokeDeepLinkReceivedEvent() => !_skipDeepLinkReceivedEventUntilFirstPublicApiCall || _readyForReceivedEvent;

    /// <param name="skipEventInvokeChecks">Has no effect.</param>
    public void AcceptDeepLink(string? url, bool isSimulation, bool skipEventInvokeChecks)
    {
        if (StoreLink.Parse(url, _deepLinks) == null)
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
            // The link is no longer pending here, so a handler has to use this token;
            // ProcessPendingDeepLink would not find the link.
            var processToken = new QWebStoreDeepLinkProcessToken(this, link);
            SafeInvoker.Raise(OnDeepLinkReceived, this, new QWebStoreDeepLinkReceivedEventArgs(link, processToken));
        }
    }

    /// <summary>Stores a link until it is processed. Replaces any link that is still waiting.</summary>
    internal void EnqueueDeepLink(string url, bool isSimulation)
    {
        _pendingDeepLinkUrlWrapper = new DeepLinkUrlWrapper(url, isSimulation);
        logger.Debug("Added a Deep Link in pending state for WebStore: " + SecretMask.MaskUrl(url));
    }

    private void StartReceivingDeepLinks()
    {
        _platformLayer.Initialize();
        // Subscribed before the launch link is read, and both routes end in the same
        // AcceptDeepLink overload, so they follow the same rules.
        _platformLayer.OnDeepLinkReceived += AcceptDeepLink;
        if (_platformLayer.GetColdBootDeepLink() is { Length: > 0 } launchUrl)
        {
            AcceptDeepLink(launchUrl, isSimulation: false, skipEventInvokeChecks: false);
        }
    }

    private void AcceptDeepLink(object? sender, PlatformLayerDeepLinkReceivedEventArgs args) =>
        AcceptDeepLink(args.Url, isSimulation: false, skipEventInvokeChecks: false);

    /// <summary>
    /// Unlocks the event for later links. It does not raise the event for a link that is already
    /// waiting; the game gets that one through the call that led here.
    /// </summary>
    private void SetReadyForDeepLinkReceivedEvent()
    {
        if (!CanInvokeDeepLinkReceivedEvent())
        {
            _readyForReceivedEvent = true;
            logger.Debug("From now on, OnDeepLinkReceived event will get invoked.");
            _serviceStateController?.Enable();
        }
    }

    /// <summary>Opens the web store or completes a visit, depending on the link. If this fails, notifies the game.</summary>
    /// <param name="retryOnce">Whether this is the last attempt. Otherwise, the game may be able to try again after a failure.</param>
    private async Task ProcessDeepLinkAsync(DeepLinkUrlWrapper urlWrapper, bool retryOnce)
    {
        logger.Debug("DeepLink Processing Url: {0}", urlWrapper);
        // Stays false until a store link has shown both IDs, so earlier exceptions, such as one
        // from Validate, offer no retry.
        var canRecover = false;
        try
        {
            // Inside the try block, so that a failed validation reaches the game as a failure
            // event instead of an exception.
            Validate(preInitValidation: false);
            if (StoreLink.Parse(urlWrapper.Url, _deepLinks) is not { } link)
            {
                // A link that is not in the list is only logged; no failure event is raised.
                logger.Debug("DeepLink url is not found in the handling list for WebStore.");
            }
            else if (StoreLink.HasPath(link, StoreOpen, _quenzaAppId!))
            {
                SetProgressState(DeepLinkProgressState.StoreOpen);
                var query = StoreLink.ParseQuery(link);
                var hasTrackingId = !string.IsNullOrEmpty(query["qv"]);
                var hasDeviceId = !string.IsNullOrEmpty(query["duuid"]);

                // A link without these IDs would fail again.
                canRecover = !retryOnce && hasTrackingId && hasDeviceId;
                // canRecover is already set at this point, so the catch block below also offers a
                // retry if this call throws.
                if (await OpenStoreAsync(link, query) is { } failure)
                {
                    FailDeepLinkProcess(urlWrapper, failure, error: null, canRecover);
                }
            }
            else if (StoreLink.HasPath(link, ReturnStore, _quenzaAppId!))
            {
                logger.Debug("Return store is handled");
                SetProgressState(DeepLinkProgressState.ReturnStore);
                // The callback runs before CheckPurchaseReceived returns, so the ReturnStore state
                // ends within this step.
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

    /// <summary>Opens the web store for the player. Returns an error message if this fails, otherwise null.</summary>
    private async Task<string?> OpenStoreAsync(Uri link, NameValueCollection query)
    {
        var trackingId = query["qv"];
        var deviceId = query["duuid"];
        // Both IDs are checked before the token is requested, so an incomplete link costs no
        // request. The same two IDs decide whether a retry is offered.
        if (string.IsNullOrEmpty(trackingId))
        {
            return "Unrecoverable error. Missing parameter: trackID";
        }

        if (string.IsNullOrEmpty(deviceId))
        {
            return "Unrecoverable error. Missing parameter: duuid";
        }

        // A missing token or player ID may be temporary, so unlike a missing link parameter it can
        // lead to a retry.
        var (qid, token) = await GetQJwtTokenAndQidAsync();
        if (token == null)
        {
            return "QJwtToken retrieval has failed.";
        }

        if (string.IsNullOrEmpty(qid))
        {
            return "Qid retrieval has failed.";
        }

        var localization = FetchLocalizationInfo();
        // Example: with no extra names in the context, a link with utm_source=a and x=1 forwards
        // utm_source and drops x. A context value that is not a sequence of strings counts as no
        // extra names.
        var forwardedParameterNames = _defaultWhiteListedUrlRedirectParameters
            .Concat(_context!.GetData(Name, KeyWhiteListedUrlRedirectParameters) as IEnumerable<string> ?? [])
            .Where(name => query[name] != null);
        IEnumerable<string> parameters =
        [
            StoreLink.FormatParameter("player_id", qid),
            StoreLink.FormatParameter("locale", localization.Locale),
            StoreLink.FormatParameter("currency", localization.Iso3Currency),
            StoreLink.FormatParameter("country_of_purchase", localization.Iso3CountryCode),
            StoreLink.FormatParameter("qv", trackingId),
            StoreLink.FormatParameter("duuid", deviceId),
            StoreLink.FormatParameter("token", token.GetAuthorizationHeaderValue()),
            .. forwardedParameterNames.Select(name => StoreLink.FormatParameter(name, query[name])),
        ];
        // Success has no later step that resets the state, so it is cleared here, before the
        // browser opens.
        SetProgressState(DeepLinkProgressState.None);
        OpenInBrowser(StoreLink.CreateSignInLink(link, string.Join('&', parameters)));
        return null;
    }

    private void FailDeepLinkProcess(DeepLinkUrlWrapper urlWrapper, string errorMessage, Exception? error, bool canRecover)
    {
        // Reset before the event is raised, so that a handler that retries at once starts from a
        // clean state.
        SetProgressState(DeepLinkProgressState.None);
        logger.Error(errorMessage, error == null ? [] : [error]);
        if (OnDeepLinkProcessFailed != null)
        {
            // A null token tells the game that this failure is final. With a token, the same link
            // can be processed again.
            var retryToken = canRecover ? new QWebStoreDeepLinkRetryToken(this, urlWrapper) : null;
            SafeInvoker.Raise(OnDeepLinkProcessFailed, this, new QWebStoreDeepLinkProcessFailedEventArgs(urlWrapper, retryToken));
        }
    }

    /// <summary>
    /// Completes a visit to the web store. Real purchases arrive as gifts when the game resumes, so only simulated visits grant gifts here.
    /// </summary>
    private void CheckPurchaseReceived(Action completer, bool isSimulation)
    {
        if (isSimulation)
        {
            GrantTestGifts();
        }

        completer();
    }

    private void GrantTestGifts()
    {
        const string SettingName = CRMServiceConsts.Context.KeyRedeemGiftImplementation;
        // Without a gift receiver in the context, no gifts are granted, but the visit still
        // completes.
        if (_context!.TryGet(CRMServiceConsts.Context.Name, SettingName, out ICRMServiceRedeemGift? giftReceiver))
        {
            giftReceiver!.CompleteRedeem([
                CreateTestGift("15102", 1, "golemix_webstore_item1"),
                CreateTestGift("15103", 3, "golemix_webstore_item2"),
                CreateTestGift("15104", 2, "golemix_webstore_item3"),
            ]);
        }

        // Marks the gift as waiting and as coming from the web store, so the receiver sees it like
        // a real purchase that has not been redeemed.
        static RedeemGiftData CreateTestGift(string id, int amount, string product) => new()
        {
            id = id,
            amount = amount,
            product = product,
            status = CRMServiceConsts.Api.RedeemGiftStatus.Waiting,
            sourceType = CRMServiceConsts.SourceType.WebStore,
        };
    }
}
