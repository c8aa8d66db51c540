using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.Rest.Request;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>Requests an authentication token.</summary>
public class AuthenticateRequest(string? userId, string? sdkVersion, List<string> audience) : RestBaseRequest(userId, sdkVersion, null)
{
    [JsonProperty("audience", Order = 1)]
    public List<string> Audience { get; } = audience;
}

/// <summary>
/// Base class of requests for the player's Apple identifiers after the transfer of the game to another publisher. They are authenticated
/// with a token.
/// </summary>
public abstract class TransferRequest(string? userId, string? sdkVersion, List<string> audience) : AuthenticateRequest(userId, sdkVersion, audience)
{
    [JsonIgnore]
    public string? AuthToken { get; set; }
}

public class GetSIWATransfersRequest(string? userId, string? sdkVersion, List<string> audience) : TransferRequest(userId, sdkVersion, audience);

public class CompleteSIWATransfersRequest(string? userId, string? sdkVersion, List<string> audience) : TransferRequest(userId, sdkVersion, audience);
