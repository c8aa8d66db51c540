using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Asks for the version of the terms that holds now.</summary>
public class PostGetLastAmendedLegalRequestData : ComplianceRequestDataBase;

/// <summary>Tells that the player has accepted the terms.</summary>
public class PostAcceptTOSRequestData : ComplianceRequestDataBase;

/// <summary>Tells whether his data may be sold.</summary>
public class PostCCPAConsentRequestData : ComplianceRequestDataBase;

/// <summary>Tells a decision about consent.</summary>
public class PostGDPRConsentRequestData : ComplianceRequestDataBase
{
    [JsonProperty("locale")]
    public string Locale { get; set; } = ApplicationInfo.CurrentLocale;
}

/// <summary>Tells the player's age.</summary>
public class PostAgeGateDataRequestData : ComplianceRequestDataBase
{
    [JsonProperty("ageCollectedTime")]
    public string? AgeCollectedTime { get; set; }

    [JsonProperty("ageInput")]
    public string? AgeInput { get; set; }

    [JsonProperty("countryCode")]
    public string? CountryCode { get; set; }

    protected override string? FindFault() =>
        string.IsNullOrEmpty(AgeCollectedTime) ? "Age Collection Time should not be an empty string or null."
        : !PallixUKAADCConfig.AgeRange.IsValidFormat(AgeInput) ? "Age is not a valid option: " + AgeInput
        : null;
}

/// <summary>Asks what the backend knows about the player.</summary>
public class PostGetUserDataRequestData : ComplianceRequestDataBase
{
    [JsonProperty("email")]
    public string? Email { get; set; }
}

/// <summary>Asks for a code that opens the player's data.</summary>
public class PostShowPersonalDataRequestData : PostGetUserDataRequestData
{
    protected override string? FindFault() => string.IsNullOrEmpty(Email) ? "Email address cannot be empty or null." : null;
}

/// <summary>Opens the player's data with that code.</summary>
public class PostVerifyMailRequestData : PostShowPersonalDataRequestData
{
    [JsonProperty("emailVerificationCode")]
    public string? EmailVerificationCode { get; set; }

    protected override string? FindFault() =>
        base.FindFault() ?? (string.IsNullOrEmpty(EmailVerificationCode) ? "Verification code cannot be empty or null." : null);
}

/// <summary>Has all that is known about the player deleted.</summary>
public class PostDeletePersonalDataRequestData : PostGDPRConsentRequestData
{
    [JsonProperty("tosStatus")]
    public bool TosStatus { get; set; }

    /// <summary>None where nobody had to ask.</summary>
    [JsonProperty("gdprStatus")]
    public bool? GdprStatus { get; set; }
}
