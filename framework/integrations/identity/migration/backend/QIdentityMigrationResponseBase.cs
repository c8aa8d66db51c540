using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>An answer of the service that knows the players' logins elsewhere.</summary>
public abstract class QIdentityMigrationResponseBase : URBaseResponse
{
    [JsonProperty("responseTimestamp")]
    public long ResponseTimestamp { get; protected set; }

    /// <summary>The signature.</summary>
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
    /// <summary>The logins of the player, each with a "type" and an "id".</summary>
    [JsonProperty("authentications")]
    public List<Dictionary<string, string?>?>? Authentications { get; protected set; }
}

public class VPostSaveUserAuthenticationsResponse : QIdentityMigrationResponseBase;
