using Newtonsoft.Json;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class of responses with a token. If the JSON is malformed, the token is null and the JSON is not logged.</summary>
public abstract class VTokenResponse : VApiBaseResponse
{
    public override bool PopulateFromJson(string? json)
    {
        base.PopulateFromJson(json);
        return true;
    }
}

public class VPostGetAuthTokenResponse : VTokenResponse
{
    [JsonProperty("authToken")]
    public string? AuthToken { get; protected set; }

    public override bool Validate(out string? errorMessage)
    {
        if (base.Validate(out errorMessage) && string.IsNullOrEmpty(AuthToken))
        {
            errorMessage = "Auth token is either empty or not provided in response.";
        }

        return errorMessage == null;
    }
}

/// <summary>A response with the publisher's token. The prefix "JWT." is removed from the token.</summary>
public class VPostGetIntegrationAuthTokenResponse : VTokenResponse
{
    [JsonProperty("integrationAuthToken")]
    public string? IntegrationAuthToken { get; protected set; }

    public override bool PopulateFromJson(string? json)
    {
        base.PopulateFromJson(json);
        if (string.IsNullOrEmpty(IntegrationAuthToken))
        {
            Logger.Factory.Create(GetType()).Error(
                IntegrationAuthToken == null ? "Json data does not contains integrationAuthToken." : "Integration auth token is empty.");
        }
        else if (IntegrationAuthToken.StartsWith(QJwtToken.Prefix, StringComparison.Ordinal))
        {
            IntegrationAuthToken = IntegrationAuthToken[QJwtToken.Prefix.Length..];
        }

        // Returning false would write the response to the log. If the token is missing, Validate rejects the response instead.
        return true;
    }

    public override bool Validate(out string? errorMessage)
    {
        if (base.Validate(out errorMessage) && string.IsNullOrEmpty(IntegrationAuthToken))
        {
            errorMessage = "Integration Auth token is either empty or not provided in response.";
        }

        return errorMessage == null;
    }
}

public class VPostIAPCatalogResponse : VApiBaseResponse
{
    [JsonProperty("data")]
    public VIAPCatalog? Data { get; protected set; }
}

public class VPostIAPScreenResponse : VApiBaseResponse
{
    /// <summary>"allowed" if the player may make purchases. Any other value means that they may not.</summary>
    [JsonProperty("screenResult")]
    public string? ScreenResult { get; protected set; }

    [JsonProperty("blockedFeatures")]
    public string[]? BlockedFeatures { get; protected set; }
}
