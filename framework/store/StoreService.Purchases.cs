using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.IAP;

/// <content>The way to a payment: what keeps a player from it, and the screening.</content>
public partial class StoreService
{
    private const float ScreeningSeconds = 30;
    private readonly IApplicationHelper _applicationHelper = new ApplicationHelper();
    private readonly List<PendingPurchase> _pendingPurchases = [];

    /// <summary>Purchases whose screening has not been answered.</summary>
    private readonly HashSet<PendingPurchase> _openScreenings = [];

    private enum PurchaseState
    {
        OFACCheck = 0,
        Purchasing = 1,
    }

    public void Purchase(string productId)
    {
        if (SunsetActivation.IsPhase1 || SunsetActivation.IsPhase2)
        {
            Fail(productId, StorePurchaseFailureReason.Sunset);
        }
        else if (_applicationHelper.InternetReachability == NetworkKind.None)
        {
            logger.Warn("Unable to purchase product, internet connectivity is unavailable");
            Fail(productId, StorePurchaseFailureReason.NoInternetConnection);
        }
        else if (!Initialized)
        {
            if (_onPurchaseFailed != null)
            {
                logger.Error("Unable to purchase product, store adapter is not ready");
                Fail(productId, StorePurchaseFailureReason.AdapterNotInitialized);
            }
        }
        else if (GetProductWithId(productId) is { AvailableToPurchase: true } product)
        {
            var purchase = new PendingPurchase(product);
            _pendingPurchases.Add(purchase);
            SceneAttachment.AttachCoroutine(CheckScreen(purchase));
        }
        else
        {
            logger.Error("Unable to purchase product, product {0} is not available to purchase", productId);
            Fail(productId, StorePurchaseFailureReason.ProductUnavailable);
        }
    }

    private IEnumerator CheckScreen(PendingPurchase purchase)
    {
        var start = Time.RealTime;
        _openScreenings.Add(purchase);
        Screen(purchase);
        while (_openScreenings.Contains(purchase))
        {
            if (Time.RealTime - start > ScreeningSeconds)
            {
                _openScreenings.Remove(purchase);
                logger.Debug("OFAC Service request has exceed timeout {0}", ScreeningSeconds);
                Refuse(purchase, "did_timeout", StorePurchaseFailureReason.OFACTimeOut);
            }

            yield return null;
        }
    }

    /// <summary>Only the first answer counts, and none that comes too late.</summary>
    private void Screen(PendingPurchase purchase)
    {
        try
        {
            _screeningService!.Screen(
                data =>
                {
                    logger.Debug("Screen Request finalized via Timeout error?: {0}", !_openScreenings.Contains(purchase));
                    Answer(!data.IsIAPBlocked);
                },
                () =>
                {
                    logger.Debug("Screen Request has failed.");
                    Answer(false);
                });
        }
        catch (Exception e)
        {
            logger.Error("The player could not be screened.", e);
            Answer(false);
        }

        void Answer(bool isAllowed)
        {
            if (_openScreenings.Remove(purchase))
            {
                OnScreenRequestSuccess(purchase, isAllowed);
            }
        }
    }

    private void OnScreenRequestSuccess(PendingPurchase purchase, bool isAllowed)
    {
        if (!isAllowed)
        {
            Refuse(purchase, "iap_banned", StorePurchaseFailureReason.OFACBlocked);
            return;
        }

        TrackScreening("iap_ok");
        purchase.State = PurchaseState.Purchasing;
        _journal!.Begin(purchase.ProductId);
        try
        {
            _storeAdapter!.Purchase(purchase.ProductId);
        }
        catch (Exception e)
        {
            logger.Error("The platform cannot sell " + purchase.ProductId, e);
            OnAdapterPurchaseFailedHandler(purchase.ProductId, StorePurchaseFailureReason.Unknown);
        }
    }

    private void Refuse(PendingPurchase purchase, string report, StorePurchaseFailureReason reason)
    {
        TrackScreening(report);
        _pendingPurchases.Remove(purchase);
        Fail(purchase.ProductId, reason);
    }

    private void TrackScreening(string type) => _analyticsService!.TrackEvent("ofac_iap_status", new Dictionary<string, string?> { ["type"] = type });

    private void OnAdapterPurchaseFailedHandler(string productId, StorePurchaseFailureReason reason)
    {
        if (FindPurchasing(productId) is { } purchase)
        {
            _pendingPurchases.Remove(purchase);
            _journal!.End(productId);
        }

        Fail(productId, reason);
    }

    private void Fail(string productId, StorePurchaseFailureReason reason)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(_onPurchaseFailed))
        {
            Guard.Run(() => handler(productId, reason));
        }
    }

    private PendingPurchase? FindPurchasing(string productId) =>
        _pendingPurchases.Find(purchase => purchase.ProductId == productId && !purchase.InOFACCheck);

    /// <summary>A purchase that is being screened, or is at the platform.</summary>
    private sealed class PendingPurchase(StoreProduct product)
    {
        public string ProductId => product.ProductId;

        public PurchaseState State { get; set; }

        public bool InOFACCheck => State == PurchaseState.OFACCheck;
    }
}
