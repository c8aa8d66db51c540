namespace Vrelworks.Framework.Services.IAP;

/// <summary>
/// The reason why a purchase through <see cref="IStoreService"/> failed. The OFAC values mean that the player is not allowed to buy, or
/// that checking this took too long.
/// </summary>
public enum StorePurchaseFailureReason
{
    NoInternetConnection = 0,
    PurchasingUnavailable = 1,
    ExistingPurchasePending = 2,
    ProductUnavailable = 3,
    SignatureInvalid = 4,
    UserCancelled = 5,
    PaymentDeclined = 6,
    DuplicateTransaction = 7,
    Unknown = 8,
    AdapterNotInitialized = 9,
    OFACTimeOut = 10,
    OFACBlocked = 11,
    OFACError = 12,
    OFACUnknown = 13,
    Sunset = 16,
}

/// <summary>The reason why the store did not open.</summary>
public enum StoreInitializationFailureReason
{
    AuthTokenCouldNotRetrieve = 0,
    PurchasingUnavailable = 1,
    NoProductsAvailable = 2,
    AppNotKnown = 3,
    Unknown = 5,
}
