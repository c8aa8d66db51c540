using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Quenza.Nexo.IAP;

/// <summary>Provides the game's configuration to the store for card payments.</summary>
public interface IStripeStoreConfigurationInternal
{
    /// <summary>Returns the whole configuration, or null if the game uses the obsolete setters.</summary>
    StripeConfigurationParams? GetConfigurationParams();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    string? GetToken();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    string? GetAppId();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    int? GetNetworkId();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    bool GetShouldDisplayProductDescription();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    long? GetPlayerId();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    int GetClientId();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    string? GetLocale();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    string? GetCountry();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    string? GetCurrency();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    TimeSpan GetNetworkTimeout();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    List<string>? GetVendors();

    [Obsolete(StripeStoreConfiguration.ObsoleteMessage)]
    void LogAction(string message);
}
