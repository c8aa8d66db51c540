using Newtonsoft.Json;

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
    private string? _token;

    [JsonProperty("integrationAuthToken")]
    public string? IntegrationAuthToken
    {
        get => _token;
        protected set => _token = value?.StartsWith(QJwtToken.Prefix, StringComparison.Ordinal) == true ? value[QJwtToken.Prefix.Length..] : value;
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
