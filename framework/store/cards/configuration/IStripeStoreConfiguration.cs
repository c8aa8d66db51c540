using Outside.Shop;

namespace Quenza.Nexo.IAP;

/// <summary>What a game tells the card store before the shop opens.</summary>
public partial interface IStripeStoreConfiguration : IStoreConfiguration
{
    /// <summary>From then on nothing else counts that is set here.</summary>
    void SetConfigurationParams(StripeConfigurationParams? configParams);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetToken(string? token);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetAppId(string? appId);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetNetworkId(int networkId);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetShouldDisplayProductDescription(bool shouldDisplay);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetPlayerId(long playerId);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetClientId(int clientId);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetLocale(string? locale);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetCountry(string? country);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetCurrency(string? currency);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetVendors(List<string>? vendors);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetNetworkTimeout(TimeSpan timeout);

    [Obsolete(StripeStoreConfiguration.Advice)]
    void SetLogAction(Action<string>? action);

    /// <summary>The ways to pay.</summary>
    static class Vendors
    {
        public const string Stripe = "STRIPE";
        public const string GoogleWalletStripe = "GOOGLE_WALLET_STRIPE";

        /// <summary>For what costs nothing.</summary>
        public const string Free = "FREE";

        internal static List<string> All => [GoogleWalletStripe, Stripe, Free];
    }
}
