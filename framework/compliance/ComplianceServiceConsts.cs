using Quenza.Qdk.Services.Pallix;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The names that the compliance services share with their settings, their servers and what they keep.</summary>
public static class ComplianceServiceConsts
{
    public const string DefaultPallixUAConfigName = "all_games_ua_compliance";
    public const string DefaultPallixCCPAConfigName = "ccpa_all_games";
    public const string DefaultPallixCMPAdConsentConfigName = "cmp_ad_consent";
    public const string DefaultPallixVPPAConfigName = "vppa_dialog_trigger";
    public const string DefaultPallixInfraConfigName = "all_vrel_infra_clientops";
    public const string DefaultPallixUKAADCConfigName = "regional_age_gate";
    public const string DefaultPallixAgeAssuranceConfigName = "age_assurance_vrel_gb";

    public const string PersistencyAssignmentsCache = "data_assignments_cache";

    /// <summary>The game's way to erase the player's data on this device.</summary>
    public delegate void DeleteDataFromDevice();

    /// <summary>Where the variants of experiments come from in this environment of the game.</summary>
    public static PallixEnvironment DefaultPallixEnvironment => QdkServiceConsts.DefaultPallixEnvironment;

    public static class Context
    {
        public const string Name = "ComplianceService";
        public const string KeyPallixEnvironment = "CompliancePallixEnvironment";
        public const string KeyPrefetchPallixConfig = "CompliancePrefetchPallixConfig";
        public const string KeyPrefetchAdditionalPallixConfigNames = "CompliancePrefetchAdditionalPallixConfigNames";
    }
}
