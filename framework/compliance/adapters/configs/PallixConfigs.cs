using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The remote configuration that states which privacy laws apply at the player's location.</summary>
public class PallixUAConfig : PallixDataAbstract
{
    public const string VariantEEA = "CMP_EEA";
    public const string VariantUK = "CMP_UK";
    public const string VariantSwitzerland = "CMP_SWITZERLAND";
    public const string VariantCCPANotSet = "CMP_CCPA_NOT_SET";
    public const string VariantCCPAOptedOut = "CMP_CCPA_OPTED_OUT";
    public const string VariantCCPAOptedIn = "CMP_CCPA_OPTED_IN";
    public const string KeyEnableCMPConsent = "enableCMPConsent";
    public const string KeyIsEEA = "isEEA";
    public const string KeyIsUK = "isUK";
    public const string KeyIsSwitzerland = "isSwitzerland";
    public const string KeyIsGDPRUser = "isGdprUser";
    public const string KeyIsCCPAUser = "isCcpaUser";
    public const string KeyCCPAStatus = "ccpaStatus";

    public virtual bool EnableCMPConsent => GetBool(KeyEnableCMPConsent, false);

    public virtual bool IsEEA => GetBool(KeyIsEEA, false);

    public virtual bool IsUK => GetBool(KeyIsUK, false);

    public virtual bool IsSwitzerland => GetBool(KeyIsSwitzerland, false);

    public virtual bool IsGDPRUser => GetBool(KeyIsGDPRUser, false);

    public virtual bool IsCCPAUser => GetBool(KeyIsCCPAUser, false);

    public virtual string? CCPAStatus => GetString(KeyCCPAStatus, null);

    public override string ToString() =>
        $"{nameof(PallixUAConfig)}(Experiment={Experiment}, Variant={Variant}, EnableCMPConsent={EnableCMPConsent}, IsEEA={IsEEA}, IsUK={IsUK}, "
        + $"IsSwitzerland={IsSwitzerland}, IsGDPRUser={IsGDPRUser}, IsCCPAUser={IsCCPAUser}, CCPAStatus={CCPAStatus})";
}

/// <summary>
/// The remote configuration with the publisher's record of whether a player in California has opted out of the sale of their data.
/// </summary>
public class PallixCCPAConfig : PallixDataAbstract
{
    public const string VariantNoStatus = "InCaNoStatus";
    public const string VariantOptedOut = "OptedOut";
    public const string VariantOptedIn = "OptedIn";

    public bool IsOptIn => Variant == VariantOptedIn;

    public bool IsOptOut => Variant == VariantOptedOut;

    public bool IsNoStatus => Variant == VariantNoStatus;
}

/// <summary>
/// The remote configuration that determines whether the player must consent to personalised advertising, and which consent platform asks
/// them.
/// </summary>
public class PallixCMPConfig : PallixDataAbstract
{
    public const string VariantNoCMP = "NoCMP";
    public const string VariantInit = "CMPInit";
    public const string VariantInitReprompt = "CMPInitRePop";
    public const string KeyEnabled = "cmp_enable";
    public const string KeyVendor = "cmp_vendor";
    public const string KeyConfigId = "cmp_config_id";
    public const string KeyReprompt = "cmp_reprompt";
    public const string KeyControllerId = "cmp_controller_id";
    public const string KeyLastUpdateTs = "cmp_last_updated_ts";

    public bool IsSubject => Variant is VariantInit or VariantInitReprompt;

    public virtual bool Enabled => GetBool(KeyEnabled, false);

    public virtual string? Vendor => GetString(KeyVendor, null);

    public virtual string? ConfigId => GetString(KeyConfigId, null);

    /// <summary>Whether to ask the player again, even if they have already answered.</summary>
    public virtual bool Reprompt => GetBool(KeyReprompt, false);

    public virtual string? ControllerId => GetString(KeyControllerId, null);

    public virtual int LastUpdateTs => GetInt(KeyLastUpdateTs, 0);

    public override string ToString() =>
        $"{nameof(PallixCMPConfig)}(Experiment={Experiment}, Variant={Variant}, Enable={Enabled}, Vendor={Vendor}, ConfigId={ConfigId}, "
        + $"Reprompt={Reprompt}, ControllerId={ControllerId}, LastUpdateTs={LastUpdateTs})";
}

/// <summary>The remote configuration that determines whether the video privacy notice is shown.</summary>
public class PallixVPPAConfig : PallixDataAbstract
{
    public const string VariantDialogOn = "US_VPPA_DIALOG_ON";
    public const string VariantDialogOff = "US_VPPA_DIALOG_OFF";
    public const string KeyShowDialog = "ShowDialog";

    public virtual bool ShowDialog => GetBool(KeyShowDialog, false);

    public override string ToString() =>
        $"{nameof(PallixVPPAConfig)}(Experiment={Experiment}, Variant={Variant}, ShowDialog={ShowDialog}, )";
}

/// <summary>
/// The remote configuration that determines whether players in the United Kingdom state their own age at the legacy age gate.
/// </summary>
public class PallixAgeAssuranceConfig : PallixDataAbstract
{
    public const string VariantLegacyAgeGateOn = "LEGACY_AGEGATE_ON";
    public const string VariantLegacyAgeGateOff = "LEGACY_AGEGATE_OFF";
    public const string KeyLegacyAgeGate = "legacy_agegate";

    public virtual bool LegacyAgeGate => GetBool(KeyLegacyAgeGate, false);

    public override string ToString() =>
        $"{nameof(PallixAgeAssuranceConfig)}(Experiment={Experiment}, Variant={Variant}, LegacyAgeGate={LegacyAgeGate}, )";
}
