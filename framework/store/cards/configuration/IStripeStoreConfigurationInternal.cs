using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Quenza.Nexo.IAP;

/// <summary>What the card store has been told.</summary>
public interface IStripeStoreConfigurationInternal
{
    /// <summary>None when a game sets the values one by one.</summary>
    StripeConfigurationParams? GetConfigurationParams();

    [Obsolete(StripeStoreConfiguration.Advice)]
    string? GetToken();

    [Obsolete(StripeStoreConfiguration.Advice)]
    string? GetAppId();

    [Obsolete(StripeStoreConfiguration.Advice)]
    int? GetNetworkId();

    [Obsolete(StripeStoreConfiguration.Advice)]
    bool GetShouldDisplayProductDescription();

    [Obsolete(StripeStoreConfiguration.Advice)]
    long? GetPlayerId();

    [Obsolete(StripeStoreConfiguration.Advice)]
    int GetClientId();

    [Obsolete(StripeStoreConfiguration.Advice)]
    string? GetLocale();

    [Obsolete(StripeStoreConfiguration.Advice)]
    string? GetCountry();

    [Obsolete(StripeStoreConfiguration.Advice)]
    string? GetCurrency();

    [Obsolete(StripeStoreConfiguration.Advice)]
    TimeSpan GetNetworkTimeout();

    [Obsolete(StripeStoreConfiguration.Advice)]
    List<string>? GetVendors();

    [Obsolete(StripeStoreConfiguration.Advice)]
    void LogAction(string message);
}
