using Nexo;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Quenza.Nexo.IAP;

/// <summary>
/// Stores the configuration of the store for card payments. Games set it as a whole, or value by value with the obsolete setters.
/// </summary>
public class StripeStoreConfiguration : IStripeStoreConfiguration, IStripeStoreConfigurationInternal
{
    internal const string ObsoleteMessage = "Use SetConfigurationParams instead.";

    private StripeConfigurationParams? _params;
    private string? _token;
    private string? _appId;
    private int? _networkId;
    private bool _shouldDisplayProductDescription = true;
    private long? _playerId;
    private int _clientId = 514;
    private string? _locale = "en_US";
    private string? _country = "USA";
    private string? _currency = "USD";
    private TimeSpan _networkTimeout = TimeSpan.FromSeconds(30);
    private List<string>? _vendors = Vendors.All;
    private Action<string>? _logAction = EngineConsole.Log;

    public void SetConfigurationParams(StripeConfigurationParams? configParams) => _params = configParams;

    [Obsolete(ObsoleteMessage)]
    public void SetToken(string? token) => _token = token;

    [Obsolete(ObsoleteMessage)]
    public void SetAppId(string? appId) => _appId = appId;

    [Obsolete(ObsoleteMessage)]
    public void SetNetworkId(int networkId) => _networkId = networkId;

    [Obsolete(ObsoleteMessage)]
    public void SetShouldDisplayProductDescription(bool shouldDisplay) => _shouldDisplayProductDescription = shouldDisplay;

    [Obsolete(ObsoleteMessage)]
    public void SetPlayerId(long playerId) => _playerId = playerId;

    [Obsolete(ObsoleteMessage)]
    public void SetClientId(int clientId) => _clientId = clientId;

    [Obsolete(ObsoleteMessage)]
    public void SetLocale(string? locale) => _locale = locale;

    [Obsolete(ObsoleteMessage)]
    public void SetCountry(string? country) => _country = country;

    [Obsolete(ObsoleteMessage)]
    public void SetCurrency(string? currency) => _currency = currency;

    [Obsolete(ObsoleteMessage)]
    public void SetVendors(List<string>? vendors) => _vendors = vendors;

    [Obsolete(ObsoleteMessage)]
    public void SetNetworkTimeout(TimeSpan timeout) => _networkTimeout = timeout;

    [Obsolete(ObsoleteMessage)]
    public void SetLogAction(Action<string>? action) => _logAction = action;

    public StripeConfigurationParams? GetConfigurationParams() => _params;

    [Obsolete(ObsoleteMessage)]
    public string? GetToken() => _token;

    [Obsolete(ObsoleteMessage)]
    public string? GetAppId() => _appId;

    [Obsolete(ObsoleteMessage)]
    public int? GetNetworkId() => _networkId;

    [Obsolete(ObsoleteMessage)]
    public bool GetShouldDisplayProductDescription() => _shouldDisplayProductDescription;

    [Obsolete(ObsoleteMessage)]
    public long? GetPlayerId() => _playerId;

    [Obsolete(ObsoleteMessage)]
    public int GetClientId() => _clientId;

    [Obsolete(ObsoleteMessage)]
    public string? GetLocale() => _locale;

    [Obsolete(ObsoleteMessage)]
    public string? GetCountry() => _country;

    [Obsolete(ObsoleteMessage)]
    public string? GetCurrency() => _currency;

    [Obsolete(ObsoleteMessage)]
    public TimeSpan GetNetworkTimeout() => _networkTimeout;

    [Obsolete(ObsoleteMessage)]
    public List<string>? GetVendors() => _vendors;

    [Obsolete(ObsoleteMessage)]
    public void LogAction(string message) => _logAction?.Invoke(message);
}
