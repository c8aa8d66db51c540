using Newtonsoft.Json;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Requests the token that authenticates the player to the studio's services.</summary>
public class VAuthTokenRequestData(string userId) : VApiBaseRequestData(userId, VQH4CommonConsts.SdkVersion)
{
    [JsonProperty("target")]
    public IReadOnlyList<string> Target { get; set; } = VQH4CommonConsts.VApi.DefaultTargets;
}

/// <summary>Requests a token issued by another company, such as the publisher.</summary>
public class VIntegrationAuthTokenRequestData(string userId) : VAuthTokenRequestData(userId)
{
    [JsonProperty("payload")]
    public IntegrationPayloadAbstract? Payload { get; set; }
}

/// <summary>Requests the products of the stores.</summary>
public class VIAPCatalogRequestData(string userId) : VApiBaseRequestData(userId, VQH4CommonConsts.SdkVersion)
{
    [JsonProperty("storeKey")]
    public string? StoreKey { get; set; }

    [JsonProperty("userAttributes")]
    public Dictionary<string, object?>? UserAttributes { get; set; }
}

/// <summary>Asks the server whether the player is allowed to buy.</summary>
public class VIAPScreenRequestData(string userId) : VIntegrationAuthTokenRequestData(userId);

/// <summary>Base class for data that a request must contain for another company, such as the publisher.</summary>
public abstract class IntegrationPayloadAbstract;

/// <summary>The IDs that the publisher has assigned to the game and the studio.</summary>
public class QIntegrationPayload(string appId) : IntegrationPayloadAbstract
{
    [JsonProperty("appId")]
    public string AppId => appId;

    [JsonProperty("networkId")]
    public string NetworkId => $"{VQH4CommonConsts.Qid.NetworkIdVrelworks}";
}

/// <summary>The IDs that the publisher has assigned to the game, the studio and the player who wants to buy.</summary>
public class VIAPScreenRequestPayload(string appId, string qid) : QIntegrationPayload(appId)
{
    [JsonProperty("qid")]
    public string Qid => qid;
}
