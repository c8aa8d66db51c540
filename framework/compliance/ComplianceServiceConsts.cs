/*
 * Collects the fixed values that compliance code shares: which settings to look up, where requests
 * go, which pages to open and where a law applies. Nested classes keep these groups apart, so a
 * setting key is reached as Context.KeyGDPRDisabled and an endpoint as Api.EndpointTOSAccept. No
 * state is kept here; the experiment environment and the country codes are properties that are
 * evaluated at each read. The class is partial, so a new member must not take a name that the
 * analytics names or the persistence keys already use.
 */
using Quenza.Qdk.Services.Pallix;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Constants of the compliance services: configuration names, setting keys, endpoints, URLs and countries.</summary>
public static partial class ComplianceServiceConsts
{
    public const string SdkVersion = "5.4.1";
    public const string ServiceModuleName = "ComplianceService";
    public const string CompanyName = "Quenza";

    /// <summary>How long the program stays open after it has deleted the player's data, in seconds.</summary>
    public const float WaitTimeBeforeClose = 10;

    /// <summary>
    /// The names for UA and CCPA have a matching key in Context, KeyPallixUAConfigName and
    /// KeyPallixCCPAConfigName. The other five have none there.
    /// </summary>
    public const string DefaultPallixUAConfigName = "all_games_ua_compliance";
    public const string DefaultPallixCCPAConfigName = "ccpa_all_games";
    public const string DefaultPallixCMPAdConsentConfigName = "cmp_ad_consent";
    public const string DefaultPallixVPPAConfigName = "vppa_dialog_trigger";
    public const string DefaultPallixInfraConfigName = "all_vrel_infra_clientops";
    public const string DefaultPallixUKAADCConfigName = "regional_age_gate";
    public const string DefaultPallixAgeAssuranceConfigName = "age_assurance_vrel_gb";

    /// <summary>Deletes the data that the game stores about the player on this device.</summary>
    public delegate void DeleteDataFromDevice();

    /// <summary>The environment of the experiment service that corresponds to the game's current environment.</summary>
    public static PallixEnvironment DefaultPallixEnvironment => QdkServiceConsts.DefaultPallixEnvironment;

    /// <summary>
    /// Within ComplianceServiceConsts the plain name Context means this class, so code there has to
    /// qualify or alias the framework's own Context type.
    /// </summary>
    public static class Context
    {
        /// <summary>
        /// Has the same text as ServiceModuleName but is declared separately, so a change to one
        /// does not carry over to the other.
        /// </summary>
        public const string Name = "ComplianceService";
        public const string KeyVApiAppSecret = "HashSecretCode";
        public const string KeyUICanvasSortingOrder = "UiCanvasSortingOrder";
        /// <summary>
        /// The four policy switches are worded in the negative: true turns a policy off. A lookup
        /// that takes a missing key as false therefore leaves the policy on.
        /// </summary>
        public const string KeyGDPRDisabled = "GDPRDisabled";
        public const string KeyCCPADisabled = "CCPADisabled";
        public const string KeyVPPADisabled = "VPPADisabled";
        public const string KeyUKAADCDisabled = "UKAADCDisabled";
        public const string KeyPolicyChangeBeginDateUtc = "PolicyChangeBeginDateUtc";
        public const string KeyPolicyChangeEndDateUtc = "PolicyChangeEndDateUtc";
        public const string KeySunsetNoticePhase2StartDate = "SunsetNoticePhase2StartDate";
        public const string KeySunsetLearnMoreLink = "SunsetLearnMoreLink";
        public const string KeySunsetDisablePopupOnBoot = "SunsetDisablePopupOnBoot";
        /// <summary>
        /// From here on the strings begin with Compliance, which the constant names leave out:
        /// KeyPallixEnvironment looks up CompliancePallixEnvironment.
        /// </summary>
        public const string KeyPallixEnvironment = "CompliancePallixEnvironment";
        public const string KeyPallixUAConfigName = "CompliancePallixUAConfigName";
        public const string KeyPallixCCPAConfigName = "CompliancePallixCCPAConfigName";
        public const string KeyPrefetchPallixConfig = "CompliancePrefetchPallixConfig";
        public const string KeyPrefetchAdditionalPallixConfigNames = "CompliancePrefetchAdditionalPallixConfigNames";
        public const string KeyBridgeLocalization = "ComplianceBridgeLocalization";
        public const string KeyAgeGateParameters = "ComplianceAgeGateParameters";
    }

    /// <summary>URLs and endpoints of the studio's compliance backend. Timeouts are in seconds.</summary>
    public static class Api
    {
        /// <summary>
        /// Both base URLs end without a slash and each endpoint starts with one, so they are joined
        /// without a separator. With EndpointTOSAccept the production path becomes /v2/accept, and
        /// the sandbox path, which has no version, becomes /accept.
        /// </summary>
        public const string UrlSandbox = "https://trial.compliance.vrelworks.example";
        public const string UrlProduction = "https://compliance.vrelworks.example/v2";
        public const string EndpointGetLastAmendedLegal = "/legal/amended";
        public const string EndpointTOSAccept = "/accept";
        /// <summary>
        /// For GDPR and CCPA the answer is part of the path, so accepting and denying need
        /// different endpoints. The terms have an endpoint for acceptance only.
        /// </summary>
        public const string EndpointGDPRConsentAccept = "/consent/accept";
        public const string EndpointGDPRConsentDeny = "/consent/deny";
        public const string EndpointCCPAAcceptConsent = "/ccpa/accept";
        public const string EndpointCCPADenyConsent = "/ccpa/deny";
        public const string EndpointPersonalDataShowRequest = "/personal-data/show";
        public const string EndpointPersonalDataVerifyEmail = "/personal-data/verify-email";
        public const string EndpointPersonalDataDeleteRequest = "/personal-data/delete";
        public const string EndpointGetUserData = "/get-user-data";
        public const string EndpointAgeGateData = "/age-gate-data";
        /// <summary>
        /// The number in the name repeats the value, so a new value also needs a new name.
        /// </summary>
        public const float HttpTimeout20F = 20;
        public const float HttpTimeout5F = 5;
    }

    /// <summary>URLs of legal and support pages for players.</summary>
    public static class Urls
    {
        public const string TermsOfService = "https://www.quenza.example/legal/terms-of-service";
        public const string PrivacyPolicy = "https://www.quenza.example/privacy/policy";
        /// <summary>
        /// Takes its value from PrivacyPolicy, so a change there moves both.
        /// </summary>
        public const string VrelPrivacyPolicy = PrivacyPolicy;
        public const string LegalAds = "https://www.quenza.example/legal/ads";
        public const string SupportUrl = "https://www.quenza.example/support/";
        public const string H4PrivacyPolicy = "https://www.hfour.example/privacy/en-US";
        public const string H4TermsOfService = "https://www.hfour.example/legal/en-US";
    }

    /// <summary>
    /// The list goes beyond the EEA: it also holds Switzerland and Britain, the latter as both GB
    /// and UK so that either code matches. An ordinary string comparison is case-sensitive, so "de"
    /// would not match "DE".
    /// </summary>
    [System.Diagnostics.CodeAnalysis.SuppressMessage("Naming", "CA1724:Type names should not match namespaces", Justification = "The type has the name of the law.")]
    public static class GDPR
    {
        /// <summary>Upper-case codes of the countries in which GDPR consent is required. Returns a new array each time.</summary>
        public static string[] EEACountries =>
        [
            "BE", "BG", "CZ", "DK", "DE", "EE", "IE", "GR", "ES", "FR", "HR", "IT", "CY", "LV", "LT", "LU", "HU", "MT", "NL", "AT", "PL", "PT", "RO", "SI",
            "SK", "FI", "SE", "GB", "UK", "IS", "LI", "NO", "CH",
        ];
    }

    /// <summary>
    /// The two codes belong together. CA alone is ambiguous, because it is also the country code of
    /// Canada.
    /// </summary>
    public static class CCPA
    {
        public static string CountryCode => "US";

        public static string StateCode => "CA";
    }
}
