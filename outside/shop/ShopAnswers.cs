namespace Outside.Shop;

public enum PurchaseProcessing
{
    /// <summary>The program will confirm it.</summary>
    Pending,

    /// <summary>The shop need not tell it again.</summary>
    Complete,
}

/// <summary>Why nothing is sold.</summary>
public enum ShopClosure
{
    PurchasingUnavailable,
    NoProductsAvailable,
    AppNotKnown,
}

/// <summary>Why a purchase did not come about.</summary>
public enum PurchaseProblem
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
