using Outside.Shop;

namespace Quenza.Nexo.IAP;

/// <summary>Lets the game configure the store for card payments. This must happen before the shop opens.</summary>
public partial interface IStripeStoreConfiguration : IStoreConfiguration
{
    /// <summary>Sets the whole configuration. The obsolete setters then have no effect.</summary>
    void SetConfigurationParams(StripeConfigurationParams? configParams);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetToken(string? token);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetAppId(string? appId);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetNetworkId(int networkId);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetShouldDisplayProductDescription(bool shouldDisplay);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetPlayerId(long playerId);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetClientId(int clientId);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetLocale(string? locale);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetCountry(string? country);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetCurrency(string? currency);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetVendors(List<string>? vendors);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetNetworkTimeout(TimeSpan timeout);

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void SetLogAction(Action<string>? action);

    /// <summary>The supported payment methods.</summary>
    static class Vendors
    {
        public const string Stripe = "STRIPE";
        public const string GoogleWalletStripe = "GOOGLE_WALLET_STRIPE";

        /// <summary>The payment method for free products.</summary>
        public const string Free = "FREE";

        internal static List<string> All => [GoogleWalletStripe, Stripe, Free];
    }
}
