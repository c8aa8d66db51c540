using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>A response from the compliance backend. If it cannot be parsed, it is rejected without logging its content.</summary>
public class ComplianceResponseBase : URBaseResponse
{
    private bool _isParsed;

    [JsonProperty("responseTimestamp")]
    public long ResponseTimestamp { get; protected set; }

    /// <summary>The signature of the response.</summary>
    [JsonProperty("header")]
    public string? Header { get; protected set; }

    [JsonProperty("status")]
    public string? Status { get; protected set; }

    /// <summary>The data that the backend has stored about the player.</summary>
    [JsonProperty("userdata")]
    public Dictionary<string, object?>? Userdata { get; protected set; }

    public override bool PopulateFromJson(string? json)
    {
        _isParsed = base.PopulateFromJson(json);
        return true;
    }

    public override bool Validate(out string? errorMessage)
    {
        errorMessage = _isParsed ? null : "The response cannot be parsed.";
        return _isParsed;
    }
}

public class PostGetLastAmendedLegalResponse : ComplianceResponseBase
{
    /// <summary>The version of the terms, which is the time of their last change in Unix seconds.</summary>
    [JsonProperty("version")]
    public string? Version { get; protected set; }
}

public class PostGetUserDataResponse : ComplianceResponseBase;

public class PostAcceptTOSResponse : ComplianceResponseBase;

public class PostGDPRAcceptConsentResponse : ComplianceResponseBase;

public class PostGDPRDenyConsentResponse : ComplianceResponseBase;

public class PostAgeGateDataResponse : ComplianceResponseBase;

public class PostCCPAAcceptConsentResponse : ComplianceResponseBase;

public class PostCCPADenyConsentResponse : ComplianceResponseBase;

public class PostShowPersonalDataResponse : ComplianceResponseBase;

public class PostVerifyMailResponse : ComplianceResponseBase;

public class PostDeletePersonalDataResponse : ComplianceResponseBase;
