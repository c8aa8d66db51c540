using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>A player's e-mail address and the language of their e-mails, which is the game's language by default.</summary>
public class QMessagingChannelEmailRequestData(string? email, string? locale = null) : URBaseObject
{
    [JsonProperty("email")]
    public string? Email => email;

    [JsonProperty("locale")]
    public string Locale { get; } = locale ?? ApplicationInfo.CurrentLocale;

    /// <summary>1 if the player has opted out of e-mails, 0 if they want them, or null if they have not decided.</summary>
    [JsonProperty("opt_out", NullValueHandling = NullValueHandling.Ignore)]
    public int? OptOut { get; set; }

    [JsonProperty("player_ip", NullValueHandling = NullValueHandling.Ignore)]
    public string? PlayerIp { get; set; }
}

/// <summary>Asks the server whether a player's consent is needed before e-mails are sent to an address.</summary>
public class QMessagingChannelEmailConsentV2RequestData(string? email) : URBaseObject
{
    [JsonProperty("email")]
    public string? Email => email;

    [JsonProperty("player_ip", NullValueHandling = NullValueHandling.Ignore)]
    public string? PlayerIp { get; set; }
}

/// <summary>A player's choice to opt out of e-mails about one app, or to receive them.</summary>
public class QMessagingChannelEmailOptOutsRequestData(string appId, bool optOut) : URBaseObject
{
    [JsonProperty("apps")]
    public IReadOnlyList<Dictionary<string, object>> Apps { get; } = [new() { ["app_id"] = appId, ["opt_out"] = optOut ? 1 : 0 }];
}
