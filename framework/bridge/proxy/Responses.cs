using Newtonsoft.Json;

namespace Vrelworks.Framework.Services.Qdk;

public class VPostGetAuthTokenResponse : VApiBaseResponse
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
public class VPostGetIntegrationAuthTokenResponse : VApiBaseResponse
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
