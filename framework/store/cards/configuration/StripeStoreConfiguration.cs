using Nexo;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Quenza.Nexo.IAP;

/// <summary>Keeps what a game tells the card store: one object with everything or, as older games do, value by value.</summary>
public class StripeStoreConfiguration : IStripeStoreConfiguration, IStripeStoreConfigurationInternal
{
    internal const string Advice = "Use SetConfigurationParams instead.";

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

    [Obsolete(Advice)]
    public void SetToken(string? token) => _token = token;

    [Obsolete(Advice)]
    public void SetAppId(string? appId) => _appId = appId;

    [Obsolete(Advice)]
    public void SetNetworkId(int networkId) => _networkId = networkId;

    [Obsolete(Advice)]
    public void SetShouldDisplayProductDescription(bool shouldDisplay) => _shouldDisplayProductDescription = shouldDisplay;

    [Obsolete(Advice)]
    public void SetPlayerId(long playerId) => _playerId = playerId;

    [Obsolete(Advice)]
    public void SetClientId(int clientId) => _clientId = clientId;

    [Obsolete(Advice)]
    public void SetLocale(string? locale) => _locale = locale;

    [Obsolete(Advice)]
    public void SetCountry(string? country) => _country = country;

    [Obsolete(Advice)]
    public void SetCurrency(string? currency) => _currency = currency;

    [Obsolete(Advice)]
    public void SetVendors(List<string>? vendors) => _vendors = vendors;

    [Obsolete(Advice)]
    public void SetNetworkTimeout(TimeSpan timeout) => _networkTimeout = timeout;

    [Obsolete(Advice)]
    public void SetLogAction(Action<string>? action) => _logAction = action;

    public StripeConfigurationParams? GetConfigurationParams() => _params;

    [Obsolete(Advice)]
    public string? GetToken() => _token;

    [Obsolete(Advice)]
    public string? GetAppId() => _appId;

    [Obsolete(Advice)]
    public int? GetNetworkId() => _networkId;

    [Obsolete(Advice)]
    public bool GetShouldDisplayProductDescription() => _shouldDisplayProductDescription;

    [Obsolete(Advice)]
    public long? GetPlayerId() => _playerId;

    [Obsolete(Advice)]
    public int GetClientId() => _clientId;

    [Obsolete(Advice)]
    public string? GetLocale() => _locale;

    [Obsolete(Advice)]
    public string? GetCountry() => _country;

    [Obsolete(Advice)]
    public string? GetCurrency() => _currency;

    [Obsolete(Advice)]
    public TimeSpan GetNetworkTimeout() => _networkTimeout;

    [Obsolete(Advice)]
    public List<string>? GetVendors() => _vendors;

    [Obsolete(Advice)]
    public void LogAction(string message) => _logAction?.Invoke(message);
}
