/*
 * Answers each store request from the config within the call itself, without a shop, a queue or
 * any waiting. Both purchase methods look up the product and hand it to SimulatePurchase, which
 * calls either the failure or the confirm callback.
 */
using Nexo;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Simulates a store in which every purchase succeeds immediately and costs nothing.</summary>
public class MockStoreProvider(Config config) : IStore(config)
{
    /// <summary>Never raised, because each purchase reports its result to its own callbacks.</summary>
    public override event OnPurchaseProductHandler? OnPurchaseProduct
    {
        add { }
        remove { }
    }

    /// <summary>
    /// Overrides only the getter, so a value assigned to products is not returned here. The
    /// products count as fetched from the start.
    /// </summary>
    public override Product[]? products => config.defaultProducts;

    public override bool canMakePurchase => true;

    public override void FetchProducts(Action<bool>? callback) => callback?.Invoke(true);

    public override void RestorePurchases(Action<bool, Product[]?>? callback) => callback?.Invoke(true, null);

    public override void PurchaseProductWithType(
        int productType, Func<Product, bool>? confirmCallback, Action<StoreError>? failureCallback, Action? deferredCallback) =>
        SimulatePurchase(config.GetProductWithType(productType), $"{productType}", confirmCallback, failureCallback);

    public override void PurchaseProductWithID(
        string productID, Func<Product, bool>? confirmCallback, Action<StoreError>? failureCallback, Action? deferredCallback) =>
        SimulatePurchase(config.GetProductWithID(productID), productID, confirmCallback, failureCallback);

    private static void SimulatePurchase(
        Product? foundProduct, string typeOrId, Func<Product, bool>? confirmCallback, Action<StoreError>? failureCallback)
    {
        if (foundProduct is not { } product)
        {
            failureCallback?.Invoke(StoreError.PRODUCT_NOT_AVAILABLE);
            return;
        }

        EngineConsole.Log($"MOCK PurchaseItem ({typeOrId}) with price ({product.priceText})");
        // The returned value is not used, so a callback that returns false changes nothing here.
        // The deferred callback is not passed to this method at all.
        confirmCallback?.Invoke(product);
    }
}
