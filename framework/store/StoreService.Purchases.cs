using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.IAP;

/// <content>Starts purchases after checking the conditions and whether the player is allowed to buy.</content>
public partial class StoreService
{
    private const float ScreeningTimeoutSeconds = 30;
    private readonly IApplicationHelper _applicationHelper = new ApplicationHelper();
    private readonly List<PendingPurchase> _pendingPurchases = [];

    /// <summary>The purchases that wait until it is known whether the player is allowed to buy.</summary>
    private readonly HashSet<PendingPurchase> _pendingScreenings = [];

    private enum PurchaseState
    {
        OFACCheck = 0,
        Purchasing = 1,
    }

    public void Purchase(string productId)
    {
        if (SunsetActivation.IsPhase1 || SunsetActivation.IsPhase2)
        {
            NotifyPurchaseFailed(productId, StorePurchaseFailureReason.Sunset);
            return;
        }

        if (_applicationHelper.InternetReachability == NetworkKind.None)
        {
            logger.Warn("Unable to purchase product, internet connectivity is unavailable");
            NotifyPurchaseFailed(productId, StorePurchaseFailureReason.NoInternetConnection);
            return;
        }

        if (!Initialized)
        {
            // Before the game has added a listener, the purchase is ignored without an error in the log.
            if (_onPurchaseFailed != null)
            {
                logger.Error("Unable to purchase product, store adapter is not ready");
                NotifyPurchaseFailed(productId, StorePurchaseFailureReason.AdapterNotInitialized);
            }

            return;
        }

        var product = GetProductWithId(productId);
        if (!product.AvailableToPurchase)
        {
            logger.Error("Unable to purchase product, product {0} is not available to purchase", productId);
            NotifyPurchaseFailed(productId, StorePurchaseFailureReason.ProductUnavailable);
            return;
        }

        var purchase = new PendingPurchase(product);
        _pendingPurchases.Add(purchase);
        SceneAttachment.AttachCoroutine(CheckScreen(purchase));
    }

    /// <summary>
    /// Checks whether the player is allowed to buy, then continues or rejects the purchase. Without a result, rejects the purchase after a
    /// timeout.
    /// </summary>
    private IEnumerator CheckScreen(PendingPurchase purchase)
    {
        var startTime = Time.RealTime;
        _pendingScreenings.Add(purchase);
        ScreenPlayer(purchase);
        while (_pendingScreenings.Contains(purchase))
        {
            if (Time.RealTime - startTime > ScreeningTimeoutSeconds)
            {
                _pendingScreenings.Remove(purchase);
                logger.Debug("OFAC Service request has exceed timeout {0}", ScreeningTimeoutSeconds);
                RejectPurchase(purchase, "did_timeout", StorePurchaseFailureReason.OFACTimeOut);
            }

            yield return null;
        }
    }

    /// <summary>
    /// Asks the screening service whether the player is allowed to buy. Only the first response counts, and only if it arrives before the
    /// timeout.
    /// </summary>
    private void ScreenPlayer(PendingPurchase purchase)
    {
        try
        {
            _screeningService!.Screen(
                onComplete: data =>
                {
                    logger.Debug("Screen Request finalized via Timeout error?: {0}", !_pendingScreenings.Contains(purchase));
                    HandleFirstResult(isAllowed: !data.IsIAPBlocked);
                },
                onFail: () =>
                {
                    logger.Debug("Screen Request has failed.");
                    HandleFirstResult(isAllowed: false);
                });
        }
        catch (Exception e)
        {
            logger.Error("The player could not be screened.", e);
            HandleFirstResult(isAllowed: false);
        }

        void HandleFirstResult(bool isAllowed)
        {
            if (_pendingScreenings.Remove(purchase))
            {
                OnScreenRequestSuccess(purchase, isAllowed);
            }
        }
    }

    /// <summary>Starts the payment in the platform's shop, or rejects the purchase if the player is not allowed to buy.</summary>
    private void OnScreenRequestSuccess(PendingPurchase purchase, bool isAllowed)
    {
        if (!isAllowed)
        {
            RejectPurchase(purchase, "iap_banned", StorePurchaseFailureReason.OFACBlocked);
            return;
        }

        TrackScreeningResult("iap_ok");
        purchase.State = PurchaseState.Purchasing;
        _journal!.AddPurchaseAttempt(purchase.ProductId);
        try
        {
            _storeAdapter!.Purchase(purchase.ProductId);
        }
        catch (Exception e)
        {
            logger.Error("The platform could not start the purchase of " + purchase.ProductId, e);
            OnAdapterPurchaseFailedHandler(purchase.ProductId, StorePurchaseFailureReason.Unknown);
        }
    }

    private void RejectPurchase(PendingPurchase purchase, string eventType, StorePurchaseFailureReason reason)
    {
        TrackScreeningResult(eventType);
        _pendingPurchases.Remove(purchase);
        NotifyPurchaseFailed(purchase.ProductId, reason);
    }

    private void TrackScreeningResult(string result) =>
        _analyticsService!.TrackEvent("ofac_iap_status", new Dictionary<string, string?> { ["type"] = result });

    private void OnAdapterPurchaseFailedHandler(string productId, StorePurchaseFailureReason reason)
    {
        if (FindPurchaseAfterScreening(productId) is { } purchase)
        {
            _pendingPurchases.Remove(purchase);
            _journal!.RemovePurchaseAttempt(productId);
        }

        NotifyPurchaseFailed(productId, reason);
    }

    private void NotifyPurchaseFailed(string productId, StorePurchaseFailureReason reason)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(_onPurchaseFailed))
        {
            SafeInvoker.Run(() => handler(productId, reason));
        }
    }

    private PendingPurchase? FindPurchaseAfterScreening(string productId) =>
        _pendingPurchases.Find(purchase => purchase.ProductId == productId && !purchase.InOFACCheck);

    /// <summary>A purchase that has not been paid yet. It may still be unknown whether the player is allowed to buy.</summary>
    private sealed class PendingPurchase(StoreProduct product)
    {
        public string ProductId => product.ProductId;

        public PurchaseState State { get; set; }

        public bool InOFACCheck => State == PurchaseState.OFACCheck;
    }
}
