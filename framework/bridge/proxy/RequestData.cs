using Newtonsoft.Json;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Asks for the studio's token.</summary>
public class VAuthTokenRequestData(string userId) : VApiBaseRequestData(userId, VQH4CommonConsts.SdkVersion)
{
    [JsonProperty("target")]
    public IReadOnlyList<string> Target { get; set; } = VQH4CommonConsts.VApi.DefaultTargets;
}

/// <summary>Asks for the token of another company.</summary>
public class VIntegrationAuthTokenRequestData(string userId) : VAuthTokenRequestData(userId)
{
    [JsonProperty("payload")]
    public IntegrationPayloadAbstract? Payload { get; set; }
}

/// <summary>Asks what the shops sell.</summary>
public class VIAPCatalogRequestData(string userId) : VApiBaseRequestData(userId, VQH4CommonConsts.SdkVersion)
{
    [JsonProperty("storeKey")]
    public string? StoreKey { get; set; }

    [JsonProperty("userAttributes")]
    public Dictionary<string, object?>? UserAttributes { get; set; }
}

/// <summary>Asks whether a player may buy.</summary>
public class VIAPScreenRequestData(string userId) : VIntegrationAuthTokenRequestData(userId);

/// <summary>What another company wants to know.</summary>
public abstract class IntegrationPayloadAbstract;

/// <summary>Under which ids the publisher knows the game and the studio.</summary>
public class QIntegrationPayload(string appId) : IntegrationPayloadAbstract
{
    [JsonProperty("appId")]
    public string AppId => appId;

    [JsonProperty("networkId")]
    public string NetworkId => $"{VQH4CommonConsts.Qid.NetworkIdVrelworks}";
}

/// <summary>Adds who wants to buy.</summary>
public class VIAPScreenRequestPayload(string appId, string qid) : QIntegrationPayload(appId)
{
    [JsonProperty("qid")]
    public string Qid => qid;
}
