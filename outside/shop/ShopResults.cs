namespace Outside.Shop;

/// <summary>How the program has processed a purchase.</summary>
public enum PurchaseProcessingResult
{
    /// <summary>The program has not stored the purchase yet, and will confirm it later.</summary>
    Pending,

    /// <summary>The program has stored the purchase. The shop does not report it again.</summary>
    Complete,
}

/// <summary>The reason why the shop could not be opened.</summary>
public enum ShopUnavailableReason
{
    PurchasingUnavailable,
    NoProductsAvailable,
    AppNotKnown,
}

/// <summary>The reason why a purchase failed.</summary>
public enum PurchaseFailureReason
{
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown,
}
