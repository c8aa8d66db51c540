namespace Vrelworks.Framework.Services.IAP;

public enum StoreProductType
{
    Consumable = 0,
    NonConsumable = 1,
    Subscription = 2,
}

/// <summary>What is to be sold, with its id in each store.</summary>
/// <param name="GoogleProductId">Also counts for Amazon.</param>
public readonly record struct StoreProductDefinition(
    string ProductId, StoreProductType StoreProductType, string AppleProductId, string GoogleProductId, string StandaloneProductId)
{
    public StoreProductDefinition(string productId, StoreProductType type)
        : this(productId, type, productId, productId, productId)
    {
    }
}
