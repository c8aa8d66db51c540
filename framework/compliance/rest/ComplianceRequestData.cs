using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Requests the current version of the terms of service.</summary>
public class PostGetLastAmendedLegalRequestData : ComplianceRequestDataBase;

/// <summary>Reports that the player has accepted the terms of service.</summary>
public class PostAcceptTOSRequestData : ComplianceRequestDataBase;

/// <summary>Reports whether the player's data may be sold.</summary>
public class PostCCPAConsentRequestData : ComplianceRequestDataBase;

/// <summary>Reports whether the player consents to the use of their data.</summary>
public class PostGDPRConsentRequestData : ComplianceRequestDataBase
{
    [JsonProperty("locale")]
    public string Locale { get; set; } = ApplicationInfo.CurrentLocale;
}

/// <summary>Reports the player's age.</summary>
public class PostAgeGateDataRequestData : ComplianceRequestDataBase
{
    [JsonProperty("ageCollectedTime")]
    public string? AgeCollectedTime { get; set; }

    [JsonProperty("ageInput")]
    public string? AgeInput { get; set; }

    [JsonProperty("countryCode")]
    public string? CountryCode { get; set; }

    protected override string? FindError()
    {
        if (string.IsNullOrEmpty(AgeCollectedTime))
        {
            return "Age Collection Time should not be an empty string or null.";
        }

        return PallixUKAADCConfig.AgeRange.IsValidFormat(AgeInput) ? null : "Age is not a valid option: " + AgeInput;
    }
}

/// <summary>Requests the data that the backend has stored about the player.</summary>
public class PostGetUserDataRequestData : ComplianceRequestDataBase
{
    [JsonProperty("email")]
    public string? Email { get; set; }
}

/// <summary>Requests an e-mail with a code that gives the player access to their data.</summary>
public class PostShowPersonalDataRequestData : PostGetUserDataRequestData
{
    protected override string? FindError() => string.IsNullOrEmpty(Email) ? "Email address cannot be empty or null." : null;
}

/// <summary>The request for the player's data, with the verification code from the e-mail to the player.</summary>
public class PostVerifyMailRequestData : PostShowPersonalDataRequestData
{
    [JsonProperty("emailVerificationCode")]
    public string? EmailVerificationCode { get; set; }

    protected override string? FindError()
    {
        var emailError = base.FindError();
        if (emailError != null)
        {
            return emailError;
        }

        return string.IsNullOrEmpty(EmailVerificationCode) ? "Verification code cannot be empty or null." : null;
    }
}

/// <summary>Requests the deletion of all data about the player.</summary>
public class PostDeletePersonalDataRequestData : PostGDPRConsentRequestData
{
    [JsonProperty("tosStatus")]
    public bool TosStatus { get; set; }

    /// <summary>Whether the player has given GDPR consent, or null if it is not required.</summary>
    [JsonProperty("gdprStatus")]
    public bool? GdprStatus { get; set; }
}
