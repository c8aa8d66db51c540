namespace Outside.Shop;

public enum ShopProductKind
{
    /// <summary>The player can buy the product repeatedly.</summary>
    Consumable,

    /// <summary>The player buys the product once and owns it permanently.</summary>
    NonConsumable,
    Subscription,
}

/// <summary>A product that a program wants to sell.</summary>
/// <param name="StoreIds">
/// The product's IDs in individual stores, by the name of the store. In all other stores, its ID is <paramref name="Id"/>.
/// </param>
public sealed record ShopProductDefinition(string Id, ShopProductKind Kind, IReadOnlyDictionary<string, string> StoreIds);

/// <summary>A product with its local price, and with proof of payment if the player has bought it.</summary>
/// <param name="StoreId">The ID of the product in this shop.</param>
/// <param name="PriceText">The formatted price with its currency.</param>
/// <param name="Currency">The three-letter currency code.</param>
public sealed record ShopProduct(
    string Id, string StoreId, ShopProductKind Kind, string PriceText, string Title, string Description, string Currency, decimal Price)
{
    public bool IsEnabled { get; init; } = true;

    public bool IsAvailable { get; init; } = true;

    /// <summary>The proof of payment, or null if the product has not been bought.</summary>
    public string? Receipt { get; init; }

    public string? TransactionId { get; init; }
}

/// <summary>The state of a subscription. Values that are unknown to the shop are null or have their default value.</summary>
public sealed record ShopSubscription(string ProductId)
{
    public bool? IsSubscribed { get; init; }

    public bool? IsExpired { get; init; }

    public bool? IsCancelled { get; init; }

    public bool? IsFreeTrial { get; init; }

    public bool? IsAutoRenewing { get; init; }

    public bool? IsIntroductoryPrice { get; init; }

    public DateTime PurchaseDate { get; init; }

    public DateTime ExpireDate { get; init; }

    public DateTime CancelDate { get; init; }

    public TimeSpan Period { get; init; }

    /// <summary>The formatted price of each introductory period.</summary>
    public string IntroductoryPrice { get; init; } = "";

    public TimeSpan IntroductoryPeriod { get; init; }

    public int IntroductoryPeriods { get; init; }

    public TimeSpan TrialPeriod { get; init; }

    /// <summary>The trial period as text, in the format of the shop that sells the product.</summary>
    public string TrialPeriodText { get; init; } = "";

    /// <summary>The product's data in the shop's own JSON format.</summary>
    public string Details { get; init; } = "";
}
