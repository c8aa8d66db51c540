using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>A response from the studio's backend that stores the players' IDs on other networks.</summary>
public abstract class QIdentityMigrationResponseBase : URBaseResponse
{
    [JsonProperty("responseTimestamp")]
    public long ResponseTimestamp { get; protected set; }

    /// <summary>The signature of the response.</summary>
    [JsonProperty("header")]
    public string? Header { get; protected set; }

    [JsonProperty("status")]
    public string? Status { get; protected set; }

    [JsonProperty("errorCode")]
    public int ErrorCode { get; protected set; }

    [JsonProperty("errorMessage")]
    public string? ErrorMessage { get; protected set; }

    [JsonProperty("additionalPayload")]
    public object? AdditionalPayload { get; protected set; }
}

public class VPostGetUserAuthenticationsResponse : QIdentityMigrationResponseBase
{
    /// <summary>The player's IDs on other networks, each with a "type" and an "id".</summary>
    [JsonProperty("authentications")]
    public List<Dictionary<string, string?>?>? Authentications { get; protected set; }
}

public class VPostSaveUserAuthenticationsResponse : QIdentityMigrationResponseBase;
