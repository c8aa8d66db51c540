using System.Collections;
using System.Globalization;
using Nexo;

namespace Vrelworks.Framework.Services.IAP;

/// <content>The way from a payment to its end: goods, disk, platform, revenue.</content>
public partial class StoreService
{
    /// <summary>By then the platform has told of all that was left open in earlier runs.</summary>
    private const float SecondsOfDelivery = 10;

    /// <summary>Products that an earlier run has handed to the platform, and of which nothing has been heard since.</summary>
    private readonly List<string> _earlierPurchases = [];

    private Func<IDictionary<string, string?>, IDictionary<string, string?>>? _customServerRevenueEventFieldsSetter;

    public void SetCustomServerRevenueEventPropertiesFieldsSetter(Func<IDictionary<string, string?>, IDictionary<string, string?>> setter) =>
        _customServerRevenueEventFieldsSetter += setter;

    private static bool CanBeUsedUp(StoreProduct product) => product.StoreProductDefinition.StoreProductType == StoreProductType.Consumable;

    private void OnAdapterPurchaseCompleteHandler(StoreProduct product)
    {
        if (_journal!.IsClosed(product.TransactionId))
        {
            // The player has had it, and another one of the same kind may be under way.
            logger.Debug("A closed purchase was delivered again: " + product.ProductId);
            Close(product);
            return;
        }

        var purchase = FindPurchasing(product.ProductId);
        _earlierPurchases.Remove(product.ProductId);
        var isDeferred = StoreUtils.IsPersistDeferredProductIdExist(_persistencyService!, product.ProductId);
        var isSale = purchase != null || isDeferred || _journal.HasBegun(product.ProductId) || StoreUtils.IsPlayPoints(product);
        if (isSale && _hasQuit)
        {
            logger.Debug("The program ends, so a purchase waits for its next start: " + product.ProductId);
            return;
        }

        if (isDeferred)
        {
            logger.Debug("Deferred purchase detected for product: " + product.ProductId);
        }
        else if (!isSale)
        {
            logger.Debug("Restore purchase detected for product: " + product.ProductId);
        }

        try
        {
            if (HandOver(product) && Close(product) && isSale)
            {
                ReportRevenue(product);
            }
        }
        finally
        {
            if (purchase != null)
            {
                _pendingPurchases.Remove(purchase);
            }
        }
    }

    /// <summary>Tells all handlers, also when one fails. What is used up by its owner is handed over once; what lasts may come as often as it likes.</summary>
    private bool HandOver(StoreProduct product)
    {
        // Without a transaction two payments cannot be told apart, and nobody may lose one.
        var isHandedOverOnce = CanBeUsedUp(product) && product.TransactionId.Length > 0;
        if (isHandedOverOnce && _journal!.IsCommitted(product.TransactionId))
        {
            return true;
        }

        if (isHandedOverOnce)
        {
            _journal!.Open(product.TransactionId);
        }

        var hasWorked = true;
        foreach (var handler in Delegate.EnumerateInvocationList(_onPurchaseComplete))
        {
            try
            {
                handler(product);
            }
            catch (Exception e)
            {
                logger.Error("A paid product could not be handed over and will be delivered again: " + product.ProductId, e);
                hasWorked = false;
            }
        }

        return hasWorked;
    }

    /// <summary>
    /// The platform forgets what is closed, so first the disk must have all that the handlers stored. Once the player's data are being erased it
    /// takes nothing, and the purchase waits for whoever plays next.
    /// </summary>
    private bool Close(StoreProduct product)
    {
        if (Erasure.HasBegun || !Preferences.Save())
        {
            logger.Error("A purchase cannot be saved and stays open at the platform: " + product.ProductId);
            return false;
        }

        if (Initialized)
        {
            return Complete(product);
        }

        _preInitializationPurchaseCompleteList.Add(product);
        return true;
    }

    private bool Complete(StoreProduct product)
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

        if (_journal!.IsClosed(product.TransactionId))
        {
            return true;
        }

        _journal.End(product.ProductId, product.TransactionId);
        var isLasting = !CanBeUsedUp(product);
        if (StoreUtils.IsPersistDeferredProductIdExist(_persistencyService!, product.ProductId))
        {
            StoreUtils.RemovePersistDeferredProductId(_persistencyService!, product.ProductId, isOver: isLasting);
        }

        if (isLasting)
        {
            ForgetAttempts(product.ProductId);
        }

        return true;
    }

    /// <summary>What lasts is sold once. Attempts that nobody has ended would turn what is restored later into a second sale.</summary>
    private void ForgetAttempts(string productId)
    {
        _journal!.EndAll(productId);
        _earlierPurchases.RemoveAll(earlier => earlier == productId);
        _pendingPurchases.RemoveAll(purchase => purchase.ProductId == productId && !purchase.InOFACCheck);
    }

    private void ReportRevenue(StoreProduct product)
    {
        try
        {
            _analyticsService!.TrackRevenue(
                Convert.ToInt32(product.LocalizedPrice * 100),
                GetServerRevenueEvent(product, _storeAdapter!.GetReceiptDictionary(product)),
                _transformer?.Transform(product));
        }
        catch (Exception e)
        {
            logger.Error("The revenue of a purchase could not be reported: " + product.ProductId, e);
        }
    }

    private IDictionary<string, string?> GetServerRevenueEvent(StoreProduct product, IDictionary<string, string?> receipt)
    {
        var definition = product.StoreProductDefinition;
        var revenue = new OrderedDictionary<string, string?>(receipt)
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
            ["isPlayPoints"] = $"{StoreUtils.IsPlayPoints(product)}",
        };
        if (product.OriginalTransactionId != null)
        {
            revenue["originalTransactionID"] = product.OriginalTransactionId;
            revenue["isRestore"] = product.IsRestore ? "true" : "false";
        }

        return _customServerRevenueEventFieldsSetter?.Invoke(revenue) ?? revenue;
    }

    private IEnumerator AwaitOpenPurchases()
    {
        yield return Wait.RealSeconds(SecondsOfDelivery);
        ForgetEarlierPurchases();
    }

    /// <summary>What was begun in an earlier run and not delivered by now was never paid; should it come after all, it is restored.</summary>
    private void ForgetEarlierPurchases()
    {
        _earlierPurchases.ForEach(productId => _journal!.End(productId));
        _earlierPurchases.Clear();
    }
}
