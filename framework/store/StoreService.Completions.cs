using System.Collections;
using System.Globalization;
using Nexo;

namespace Vrelworks.Framework.Services.IAP;

/// <content>Completes paid purchases: grants the product, saves, completes the purchase in the shop and reports the revenue.</content>
public partial class StoreService
{
    /// <summary>How long to wait for the platform's shop to report pending payments from earlier runs, in seconds.</summary>
    private const float DeliveryTimeoutSeconds = 10;

    /// <summary>The IDs of products whose purchase started in an earlier run and has no result yet.</summary>
    private readonly List<string> _purchaseAttemptsFromEarlierRuns = [];

    private Func<IDictionary<string, string?>, IDictionary<string, string?>>? _customServerRevenueEventFieldsSetter;

    public void SetCustomServerRevenueEventPropertiesFieldsSetter(Func<IDictionary<string, string?>, IDictionary<string, string?>> setter) =>
        _customServerRevenueEventFieldsSetter += setter;

    private static bool IsConsumable(StoreProduct product) => product.StoreProductDefinition.StoreProductType == StoreProductType.Consumable;

    /// <summary>Completes a payment that the platform's shop has reported, for either a new or a restored purchase.</summary>
    private void OnAdapterPurchaseCompleteHandler(StoreProduct product)
    {
        if (_journal!.IsPurchaseClosed(product.TransactionId))
        {
            // The player already has this product. A pending purchase of the same product must stay pending.
            logger.Debug("A closed purchase was delivered again: " + product.ProductId);
            TrySaveAndClosePurchase(product);
            return;
        }

        var pendingPurchase = FindPurchaseAfterScreening(product.ProductId);
        _purchaseAttemptsFromEarlierRuns.Remove(product.ProductId);
        var wasDeferred = StoreUtils.IsPersistDeferredProductIdExist(_persistencyService!, product.ProductId);
        var isNewPurchase = pendingPurchase != null
            || wasDeferred
            || _journal.HasPurchaseAttempt(product.ProductId)
            || StoreUtils.IsPlayPoints(product);
        if (isNewPurchase && _isQuitting)
        {
            logger.Debug("The game is closing. The next start will complete the purchase: " + product.ProductId);
            return;
        }

        if (wasDeferred)
        {
            logger.Debug("Deferred purchase detected for product: " + product.ProductId);
        }
        else if (!isNewPurchase)
        {
            logger.Debug("Restore purchase detected for product: " + product.ProductId);
        }

        try
        {
            var isClosed = TryGrantProduct(product) && TrySaveAndClosePurchase(product);
            if (isClosed && isNewPurchase)
            {
                ReportRevenue(product);
            }
        }
        finally
        {
            if (pendingPurchase != null)
            {
                _pendingPurchases.Remove(pendingPurchase);
            }
        }
    }

    /// <summary>
    /// Lets the game grant a paid product. Returns false if the game failed to do so. A consumable is granted only once per payment, other
    /// products each time the platform's shop reports them.
    /// </summary>
    private bool TryGrantProduct(StoreProduct product)
    {
        // Payments without a transaction ID cannot be told apart, so they are always granted. Otherwise a paid product could be lost.
        var mustGrantOnlyOnce = IsConsumable(product) && product.TransactionId.Length > 0;
        if (mustGrantOnlyOnce)
        {
            if (_journal!.IsPurchaseGranted(product.TransactionId))
            {
                return true;
            }

            _journal.AddPayment(product.TransactionId);
        }

        return CallPurchaseCompleteHandlers(product);
    }

    /// <summary>Calls all handlers, even if one of them throws, and returns whether all succeeded.</summary>
    private bool CallPurchaseCompleteHandlers(StoreProduct product)
    {
        var haveAllSucceeded = true;
        foreach (var handler in Delegate.EnumerateInvocationList(_onPurchaseComplete))
        {
            try
            {
                handler(product);
            }
            catch (Exception e)
            {
                logger.Error("The game could not grant a paid product, which will be delivered again: " + product.ProductId, e);
                haveAllSucceeded = false;
            }
        }

        return haveAllSucceeded;
    }

    /// <summary>
    /// Saves all data and then completes the purchase in the platform's shop, which would otherwise report it again. Returns false if one
    /// of these steps fails, or if the data is being erased.
    /// </summary>
    private bool TrySaveAndClosePurchase(StoreProduct product)
    {
        if (DataDeletion.HasStarted || !Preferences.Save())
        {
            logger.Error("A purchase cannot be saved and stays open at the platform: " + product.ProductId);
            return false;
        }

        if (Initialized)
        {
            return TryClosePurchaseAtPlatform(product);
        }

        // Purchases can only be completed in the platform's shop once the store has been initialized.
        _preInitializationPurchaseCompleteList.Add(product);
        return true;
    }

    private bool TryClosePurchaseAtPlatform(StoreProduct product)
    {
        try
        {
            _storeAdapter!.CompletePurchase(product.ProductId);
        }
        catch (Exception e)
        {
            logger.Error("A purchase could not be closed at the platform, which will deliver it again: " + product.ProductId, e);
            return false;
        }

        // The platform's shop may report a purchase again after it was completed. Then there is nothing left to record.
        if (_journal!.IsPurchaseClosed(product.TransactionId))
        {
            return true;
        }

        _journal.MarkAsClosed(product.ProductId, product.TransactionId);
        var isConsumable = IsConsumable(product);
        if (StoreUtils.IsPersistDeferredProductIdExist(_persistencyService!, product.ProductId))
        {
            StoreUtils.RemovePersistDeferredProductId(_persistencyService!, product.ProductId, removeAll: !isConsumable);
        }

        if (!isConsumable)
        {
            RemoveAllPurchaseAttempts(product.ProductId);
        }

        return true;
    }

    /// <summary>
    /// Removes all unfinished attempts to buy a non-consumable product. Otherwise restoring the product later would count as a second sale.
    /// </summary>
    private void RemoveAllPurchaseAttempts(string productId)
    {
        _journal!.RemoveAllPurchaseAttempts(productId);
        _purchaseAttemptsFromEarlierRuns.RemoveAll(earlierProductId => earlierProductId == productId);
        _pendingPurchases.RemoveAll(purchase => purchase.ProductId == productId && !purchase.InOFACCheck);
    }

    private void ReportRevenue(StoreProduct product)
    {
        try
        {
            var cents = Convert.ToInt32(product.LocalizedPrice * 100);
            var serverEvent = GetServerRevenueEvent(product, _storeAdapter!.GetReceiptDictionary(product));
            _analyticsService!.TrackRevenue(cents, serverEvent, _transformer?.Transform(product));
        }
        catch (Exception e)
        {
            logger.Error("The revenue of a purchase could not be reported: " + product.ProductId, e);
        }
    }

    /// <summary>
    /// Returns the fields of the revenue event, which describe the receipt and the product. The game can change the fields.
    /// </summary>
    private IDictionary<string, string?> GetServerRevenueEvent(StoreProduct product, IDictionary<string, string?> receipt)
    {
        var definition = product.StoreProductDefinition;
        var eventFields = new OrderedDictionary<string, string?>(receipt)
        {
            ["productId"] = definition.ProductId,
            ["productStoreId"] = definition.GoogleProductId,
            ["productType"] = $"{definition.StoreProductType}",
            ["localizedPriceString"] = product.LocalizedPriceString,
            ["localizedTitle"] = product.LocalizedTitle,
            ["localizedDescription"] = product.LocalizedDescription,
            ["isoCurrencyCode"] = product.IsoCurrencyCode,
            ["localizedPrice"] = product.LocalizedPrice.ToString(CultureInfo.InvariantCulture),
            ["transactionID"] = product.TransactionId,
            // Sent as "True" or "False", unlike "isRestore".
            ["isPlayPoints"] = $"{StoreUtils.IsPlayPoints(product)}",
        };
        if (product.OriginalTransactionId != null)
        {
            eventFields["originalTransactionID"] = product.OriginalTransactionId;
            eventFields["isRestore"] = product.IsRestore ? "true" : "false";
        }

        return _customServerRevenueEventFieldsSetter?.Invoke(eventFields) ?? eventFields;
    }

    private IEnumerator RemoveUnreportedAttemptsAfterTimeout()
    {
        yield return Wait.RealSeconds(DeliveryTimeoutSeconds);
        RemoveUnreportedAttempts();
    }

    /// <summary>
    /// Removes purchases from earlier runs that the platform's shop has not reported, because they are assumed to be unpaid. If the shop
    /// reports one of them later, it is treated as a restored purchase, unless it was waiting for approval.
    /// </summary>
    private void RemoveUnreportedAttempts()
    {
        _purchaseAttemptsFromEarlierRuns.ForEach(productId => _journal!.RemovePurchaseAttempt(productId));
        _purchaseAttemptsFromEarlierRuns.Clear();
    }
}
