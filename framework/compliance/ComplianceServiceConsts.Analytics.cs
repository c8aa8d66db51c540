/*
 * Supplies the fixed strings from which compliance analytics events are put together: an event
 * name, then parameter keys with their values. The strings leave the program with the events, so
 * changing one splits the reported data between the old and the new text. As constants they are
 * copied into calling assemblies at compile time, so callers must be rebuilt after a change.
 */
namespace Vrelworks.Framework.Services.Compliance;

public static partial class ComplianceServiceConsts
{
    /// <summary>Names of analytics events, their parameters and parameter values.</summary>
    public static class Analytics
    {
        /// <summary>
        /// Means gdpr_funnel only. The consent funnel and the age gate have event names of their
        /// own below.
        /// </summary>
        public const string Event = "gdpr_funnel";
        public const string ConsentFunnel = "consent_funnel";
        public const string AgeGateEvent = "uk_aadc_funnel";

        public const string Type = "type";
        public const string Step = "step";
        public const string LegalVersion = "legal_version";
        /// <summary>
        /// Inside this class the plain name SdkVersion means this parameter name and hides the
        /// version number of the enclosing class, which has to be written as
        /// ComplianceServiceConsts.SdkVersion here.
        /// </summary>
        public const string SdkVersion = "sdk_version";
        public const string Status = "status";
        public const string AccessType = "access_type";
        public const string Screen = "screen";
        public const string AgeInput = "age_input";

        public const string AccessTypeLoadingScreen = "loading_screen";
        public const string AccessTypeSettings = "settings";

        public const string AcceptedAll = "accepted_all";
        public const string DeniedAll = "denied_all";
        public const string PartiallyAccepted = "partially_accepted";

        public const string TosNotice = "tos_notice";
        /// <summary>
        /// The string ends in _funnel as the event names do, so a search for that suffix also finds
        /// this value.
        /// </summary>
        public const string VPPANotice = "vppa_funnel";
        /// <summary>
        /// The GDPR strings do not name the law: consent_notice and change_consent_status stand
        /// beside ccpa_consent_notice and change_ccpa_consent_status.
        /// </summary>
        public const string GDPRConsent = "consent_notice";
        public const string CCPAConsentNotice = "ccpa_consent_notice";
        public const string CCPAConsentConfirmation = "ccpa_consent_confirmation";
        public const string ChangeGDPRConsentStatus = "change_consent_status";
        public const string ChangeCCPAConsentStatus = "change_ccpa_consent_status";
        public const string PrivacySettings = "privacy_settings";
        public const string Error = "error";
        public const string DeletePersonalData = "delete_my_data";
        public const string ShowPersonalData = "show_my_data";
        public const string AgeVerificationRequired = "age_verification_required";
        public const string HardAgeGate = "hard_age_gate";
        public const string AgeGateExpired = "age_gate_expired";

        public const string Visible = "visible";
        public const string Accept = "accept";
        public const string Deny = "deny";
        public const string SubmitEmail = "submit_email";
        public const string SubmitCode = "submit_code";
        public const string Close = "close";
        public const string Ok = "ok";
        public const string EnterCode = "enter_code";
        public const string RequestNewCode = "request_new_code";
        public const string ConfirmFirst = "confirm_first";
        public const string ConfirmSecond = "confirm_second";
        public const string ConsentOn = "consent_on";
        public const string ConsentOff = "consent_off";
        /// <summary>
        /// The string is plural, unlike the constant, and queries must match it in that form.
        /// </summary>
        public const string TermsOfService = "terms_of_services";
        public const string EnterAge = "enter_age";
        public const string Continue = "continue";
        public const string UpdateAge = "update_age";
        public const string ClickContactQuenzaCustomerSupport = "click_contact_quenza_cs";
        public const string ClickDeleteThisAccount = "click_delete_this_account";
    }
}
