using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>A player's e-mail address, in his language unless another one is given.</summary>
public class QMessagingChannelEmailRequestData(string? email, string? locale = null) : URBaseObject
{
    [JsonProperty("email")]
    public string? Email => email;

    [JsonProperty("locale")]
    public string Locale { get; } = locale ?? ApplicationInfo.CurrentLocale;

    /// <summary>1 for who wants no e-mail, 0 for who wants it.</summary>
    [JsonProperty("opt_out", NullValueHandling = NullValueHandling.Ignore)]
    public int? OptOut { get; set; }

    [JsonProperty("player_ip", NullValueHandling = NullValueHandling.Ignore)]
    public string? PlayerIp { get; set; }
}

/// <summary>Asks whether a player has to be asked before e-mail goes to an address.</summary>
public class QMessagingChannelEmailConsentV2RequestData(string? email) : URBaseObject
{
    [JsonProperty("email")]
    public string? Email => email;

    [JsonProperty("player_ip", NullValueHandling = NullValueHandling.Ignore)]
    public string? PlayerIp { get; set; }
}

/// <summary>Whether a player wants e-mail about one app.</summary>
public class QMessagingChannelEmailOptOutsRequestData(string appId, bool optOut) : URBaseObject
{
    [JsonProperty("apps")]
    public IReadOnlyList<Dictionary<string, object>> Apps { get; } = [new() { ["app_id"] = appId, ["opt_out"] = optOut ? 1 : 0 }];
}
