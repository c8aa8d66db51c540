namespace Vrelworks.Framework.Services.IAP;

public enum StoreProductType
{
    Consumable = 0,
    NonConsumable = 1,
    Subscription = 2,
}

/// <summary>A product to sell, with its ID in each store.</summary>
/// <param name="GoogleProductId">The product's ID in Google's store. Also used for Amazon's store.</param>
public readonly record struct StoreProductDefinition(
    string ProductId, StoreProductType StoreProductType, string AppleProductId, string GoogleProductId, string StandaloneProductId)
{
    public StoreProductDefinition(string productId, StoreProductType type)
        : this(productId, type, productId, productId, productId)
    {
    }
}
