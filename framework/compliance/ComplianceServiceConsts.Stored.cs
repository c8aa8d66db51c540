/*
 * Gives each piece of stored compliance state a fixed string key. The string, not the constant
 * name, identifies a value that is already stored, so a changed string leaves the earlier value
 * behind under the old key. The strings must also differ from one another, since two equal keys
 * would share one entry. A constant may be renamed as long as its string stays the same.
 */
namespace Vrelworks.Framework.Services.Compliance;

/// <content>Persistence keys.</content>
public static partial class ComplianceServiceConsts
{
    public const string PersistencyLegalVersionSyncedWithServerOnce = "legal_version_synced_with_server_once";
    public const string PersistencyAcceptedLegalVersions = "accepted_legal_versions";
    /// <summary>
    /// Shares the data_policy prefix with the legacy GDPR keys below, so removing entries by that
    /// prefix would also remove the status of the terms.
    /// </summary>
    public const string PersistencyDataPolicyTermsOfServicesStatus = "data_policy_terms_of_services_status";
    public const string PersistencyTermsOfServicesStatusSynced = "terms_of_services_status_synced";

    /// <summary>
    /// The persistence key of the consent that is sent with a request to delete the player's data. The consent is stored only until the
    /// servers have responded.
    /// </summary>
    public const string PersistencyDeletionRequested = "personal_data_deletion_requested";

    public const string PersistencyComplianceQidValue = "compliance_qid_value";
    /// <summary>
    /// The string equals the constant's own name, unlike the lower-case keys around it. It has to
    /// stay as it is even if the constant is renamed.
    /// </summary>
    public const string PersistencyNameForLocalizationBridge = "PersistencyNameForLocalizationBridge";

    /// <summary>
    /// The keys of this GDPR group begin with us_consent, so look for the string when reading
    /// stored data: PersistencyGDPRConsentStatus is found under us_consent_status.
    /// </summary>
    public const string PersistencyGDPRConsentStatusSynced = "us_consent_status_synced";
    public const string PersistencyGDPRDetectedOnce = "us_consent_detected_once";
    public const string PersistencyGDPRConsentStatus = "us_consent_status";
    public const string PersistencyGDPRConsentStatusDetail = "us_consent_status_detail";
    public const string PersistencyGDPRConsentStatusChanged = "us_consent_status_changed";
    /// <summary>
    /// The present and the former applicability are separate entries, so writing one leaves the
    /// other as it was. CCPA, VPPA and the age gate have the same kind of pair.
    /// </summary>
    public const string PersistencyGDPRConsentApplicable = "us_consent_applicable";
    public const string PersistencyGDPRConsentWasApplicable = "us_consent_was_applicable";

    public const string PersistencyGDPRConsentEEACountryCode = "us_consent_eeu_country_code";
    /// <summary>
    /// Begins with us_tc, so a search for the us_consent prefix does not find it.
    /// </summary>
    public const string PersistencyConsentTCString = "us_tc_string";

    /// <summary>
    /// The legacy keys can exist beside the current ones: data_policy_consent_status and
    /// us_consent_status are two entries, and writing one does not touch the other.
    /// </summary>
    public const string PersistencyGDPRLegacyConsentStatus = "data_policy_consent_status";
    public const string PersistencyGDPRLegacyConsentStatusDetail = "data_policy_consent_status_detail";
    public const string PersistencyGDPRLegacyConsentStatusChanged = "data_policy_consent_status_changed";
    /// <summary>
    /// The only legacy key without the data_policy prefix, so it has to be handled by its full
    /// name.
    /// </summary>
    public const string PersistencyGDPRLegacyConsentStatusSynced = "consent_status_synced";
    public const string PersistencyGDPRLegacyConsentShowedOnce = "data_policy_consent_showed_once";
    public const string PersistencyGDPRLegacyOriginalLocale = "data_policy_original_locale";
    public const string PersistencyGDPRLegacyLastLocale = "data_policy_last_locale";

    public const string PersistencyConsentLastReadAdNetworkList = "consent_last_read_ad_network_list";
    public const string PersistencyConsentLastCheckedAppVersionNetworkList = "consent_last_controlled_app_version_network_list";

    public const string PersistencyCCPAConsentStatus = "ccpa_status";
    public const string PersistencyCCPAConsentStatusChanged = "ccpa_status_changed";
    public const string PersistencyCCPAConsentStatusSynced = "ccpa_status_synced";
    public const string PersistencyCCPAConsentApplicable = "ccpa_consent_applicable";
    public const string PersistencyCCPAConsentWasApplicable = "ccpa_consent_was_applicable";

    public const string PersistencyLocationCache = "data_location_cache";
    public const string PersistencyAssignmentsCache = "data_assignments_cache";

    public const string PersistencyAgeGateAge = "ukaadc_age";
    public const string PersistencyAgeGateEntryUtcDate = "ukaadc_age_entry_date";
    public const string PersistencyAgeGateCountry = "ukaadc_age_country";
    public const string PersistencyAgeGateSynced = "ukaadc_age_synced";
    public const string PersistencyAgeGateIsSubject = "ukaadc_age_is_subject";
    public const string PersistencyAgeGateWasSubject = "ukaadc_age_was_subject";

    /// <summary>
    /// The terms and the policy have separate pairs of keys, so a record that one notice was shown
    /// says nothing about the other.
    /// </summary>
    public const string PersistencyTOSChangeShown = "tos_change_shown";
    public const string PersistencyTOSChangeClosedTimestampUtc = "tos_change_closed_date";

    public const string PersistencyPolicyChangeShown = "policy_change_shown";
    public const string PersistencyPolicyChangeClosedTimestampUtc = "policy_change_closed_date";
    public const string PersistencySunsetPhase1 = "sunset_phase1";
    public const string PersistencySunsetPhase2 = "sunset_phase2";

    public const string PersistencyVPPAAcceptedTimestapUtc = "vppa_accepted_time";
    public const string PersistencyVPPAConsentStatusSynced = "vppa_status_synced";
    public const string PersistencyVPPAConsentStatus = "vppa_status";
    public const string PersistencyVPPAConsentApplicable = "vppa_consent_applicable";
    public const string PersistencyVPPAConsentWasApplicable = "vppa_consent_was_applicable";
}
