using Newtonsoft.Json;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>An answer with a token. One that cannot be read has none, and nothing of it reaches a log.</summary>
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

/// <summary>The publisher's token, without the "JWT." that it is sent with.</summary>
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
    /// <summary>"allowed" for who may buy.</summary>
    [JsonProperty("screenResult")]
    public string? ScreenResult { get; protected set; }

    [JsonProperty("blockedFeatures")]
    public string[]? BlockedFeatures { get; protected set; }
}
