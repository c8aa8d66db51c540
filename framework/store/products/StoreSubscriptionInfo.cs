/*
 * Carries a snapshot of one subscription as plain values: six three-way states, then dates,
 * periods and price texts. The constructor that takes just a product ID marks the states as
 * Unsupported and leaves dates and periods at zero. A reader therefore needs to check the matching
 * state before trusting a date or period. Records compare by value, so two placeholders for the
 * same product ID are equal.
 */
namespace Vrelworks.Framework.Services.IAP;

public enum SubscriptionInfoState
{
    /// <summary>
    /// Zero means true here, so default(StoreSubscriptionInfo) reads as subscribed, expired and
    /// cancelled at once. For a product without data, use the constructor that takes a product ID.
    /// </summary>
    True = 0,
    False = 1,
    Unsupported = 2,
}

/// <summary>The state of a player's subscription.</summary>
public readonly record struct StoreSubscriptionInfo(
    SubscriptionInfoState IsSubscribed,
    SubscriptionInfoState IsExpired,
    SubscriptionInfoState IsCancelled,
    SubscriptionInfoState IsFreeTrial,
    SubscriptionInfoState IsAutoRenewing,
    SubscriptionInfoState IsIntroductoryPricePeriod,
    string ProductId,
    DateTime PurchaseDate,
    DateTime SubscriptionExpireDate,
    DateTime SubscriptionCancelDate,
    TimeSpan RemainedTime,
    string IntroductoryPrice,
    TimeSpan IntroductoryPricePeriod,
    long IntroductoryPriceCycles,
    TimeSpan FreeTrialPeriod,
    TimeSpan SubscriptionPeriod,
    string FreeTrialPeriodString,
    string SkuDetails)
{
    /// <summary>Creates a placeholder for a product without subscription data.</summary>
    public StoreSubscriptionInfo(string productId)
        : this(
            IsSubscribed: SubscriptionInfoState.Unsupported,
            IsExpired: SubscriptionInfoState.Unsupported,
            IsCancelled: SubscriptionInfoState.Unsupported,
            IsFreeTrial: SubscriptionInfoState.Unsupported,
            IsAutoRenewing: SubscriptionInfoState.Unsupported,
            IsIntroductoryPricePeriod: SubscriptionInfoState.Unsupported,
            productId,
            PurchaseDate: default,
            SubscriptionExpireDate: default,
            SubscriptionCancelDate: default,
            RemainedTime: default,
            IntroductoryPrice: "",
            IntroductoryPricePeriod: default,
            IntroductoryPriceCycles: 0,
            FreeTrialPeriod: default,
            SubscriptionPeriod: default,
            FreeTrialPeriodString: "",
            SkuDetails: "")
    {
    }
}
