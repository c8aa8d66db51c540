using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The e-mail address that the publisher has stored for a player.</summary>
public class QMessagingChannelEmailResponseData : URBaseObject
{
    [JsonProperty("email")]
    public string? Email { get; set; }

    [JsonProperty("locale")]
    public string? Locale { get; set; }

    [JsonProperty("qid")]
    public long Qid { get; set; }

    [JsonProperty("created_at")]
    public string? CreatedAt { get; set; }

    [JsonProperty("updated_at")]
    public string? UpdatedAt { get; set; }
}

/// <summary>
/// States whether a player must consent before e-mails are sent to them, and whether they must confirm their consent (double opt-in).
/// </summary>
public class QMessagingChannelEmailConsentV2ResponseData : URBaseObject
{
    [JsonProperty("ask_consent")]
    public bool AskConsent { get; set; }

    [JsonProperty("ask_double_consent")]
    public bool AskDoubleConsent { get; set; }

    [JsonProperty("reason_code")]
    public long ReasonCode { get; set; }

    [JsonProperty("reason")]
    public string? Reason { get; set; }
}

/// <summary>The e-mails that a player has opted out of.</summary>
public class QMessagingChannelEmailOptOutsResponseData : URBaseObject
{
    [JsonProperty("apps")]
    public List<Dictionary<string, object?>>? Apps { get; set; }

    [JsonProperty("global")]
    public Dictionary<string, object?>? Global { get; set; }

    [JsonProperty("qid")]
    public long Qid { get; set; }
}
