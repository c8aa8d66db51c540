namespace Outside.Shop;

public enum ShopArticleKind
{
    /// <summary>Can be bought again and again.</summary>
    Consumable,

    /// <summary>Belongs to the player for ever.</summary>
    NonConsumable,
    Subscription,
}

/// <summary>What a program wants to sell.</summary>
/// <param name="StoreIds">Its id by the name of the store, where that differs.</param>
public sealed record ShopArticle(string Id, ShopArticleKind Kind, IReadOnlyDictionary<string, string> StoreIds);

/// <summary>A thing as the shop sells it here and now, and as it was bought.</summary>
/// <param name="StoreId">Its id in this shop.</param>
/// <param name="PriceText">The price as the player reads it, with its currency.</param>
/// <param name="Currency">Three letters.</param>
public sealed record ShopProduct(
    string Id, string StoreId, ShopArticleKind Kind, string PriceText, string Title, string Description, string Currency, decimal Price)
{
    public bool IsEnabled { get; init; } = true;

    public bool IsAvailable { get; init; } = true;

    /// <summary>Proves the payment; none for what is not bought.</summary>
    public string? Receipt { get; init; }

    public string? TransactionId { get; init; }
}

/// <summary>How a subscription stands. What the shop does not know is left out.</summary>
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

    /// <summary>What each of the first periods costs, as the player reads it.</summary>
    public string IntroductoryPrice { get; init; } = "";

    public TimeSpan IntroductoryPeriod { get; init; }

    public int IntroductoryPeriods { get; init; }

    public TimeSpan TrialPeriod { get; init; }

    /// <summary>The trial period as the shop writes it.</summary>
    public string TrialPeriodText { get; init; } = "";

    /// <summary>The product as the shop describes it, in JSON.</summary>
    public string Details { get; init; } = "";
}
