namespace Outside.Shop;

/// <summary>How the program has processed a purchase.</summary>
public enum PurchaseProcessing
{
    /// <summary>The program will confirm the purchase later.</summary>
    Pending,

    /// <summary>The purchase is confirmed and need not be reported again.</summary>
    Complete,
}

/// <summary>Why the shop could not be opened.</summary>
public enum ShopUnavailableReason
{
    PurchasingUnavailable,
    NoProductsAvailable,
    AppNotKnown,
}

/// <summary>Why a purchase failed.</summary>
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
