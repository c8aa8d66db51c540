using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Where the player is, as far as policies care.</summary>
public class PallixUAConfig : PallixDataAbstract
{
    public virtual bool EnableCMPConsent => GetBool("enableCMPConsent", false);

    public virtual bool IsEEA => GetBool("isEEA", false);

    public virtual bool IsUK => GetBool("isUK", false);

    public virtual bool IsSwitzerland => GetBool("isSwitzerland", false);

    public virtual bool IsGDPRUser => GetBool("isGdprUser", false);

    public virtual bool IsCCPAUser => GetBool("isCcpaUser", false);

    public virtual string? CCPAStatus => GetString("ccpaStatus", null);

    public override string ToString() =>
        $"{nameof(PallixUAConfig)}(Experiment={Experiment}, Variant={Variant}, EnableCMPConsent={EnableCMPConsent}, IsEEA={IsEEA}, IsUK={IsUK}, "
        + $"IsSwitzerland={IsSwitzerland}, IsGDPRUser={IsGDPRUser}, IsCCPAUser={IsCCPAUser}, CCPAStatus={CCPAStatus})";
}

/// <summary>What the publisher knows of a Californian's choice.</summary>
public class PallixCCPAConfig : PallixDataAbstract
{
    public bool IsOptIn => Variant == "OptedIn";

    public bool IsOptOut => Variant == "OptedOut";

    public bool IsNoStatus => Variant == "InCaNoStatus";
}

/// <summary>Whether the player must consent to advertising of his own, and through which platform.</summary>
public class PallixCMPConfig : PallixDataAbstract
{
    public bool IsSubject => Variant is "CMPInit" or "CMPInitRePop";

    public virtual bool Enabled => GetBool("cmp_enable", false);

    public virtual string? Vendor => GetString("cmp_vendor", null);

    public virtual string? ConfigId => GetString("cmp_config_id", null);

    /// <summary>Whether he is to be asked although he has answered.</summary>
    public virtual bool Reprompt => GetBool("cmp_reprompt", false);

    public virtual string? ControllerId => GetString("cmp_controller_id", null);

    public virtual int LastUpdateTs => GetInt("cmp_last_updated_ts", 0);

    public override string ToString() =>
        $"{nameof(PallixCMPConfig)}(Experiment={Experiment}, Variant={Variant}, Enable={Enabled}, Vendor={Vendor}, ConfigId={ConfigId}, "
        + $"Reprompt={Reprompt}, ControllerId={ControllerId}, LastUpdateTs={LastUpdateTs})";
}

/// <summary>Whether the player is to be told about the videos that he watches.</summary>
public class PallixVPPAConfig : PallixDataAbstract
{
    public virtual bool ShowDialog => GetBool("ShowDialog", false);

    public override string ToString() => $"{nameof(PallixVPPAConfig)}(Experiment={Experiment}, Variant={Variant}, ShowDialog={ShowDialog}, )";
}

/// <summary>Whether players in the United Kingdom state their age themselves.</summary>
public class PallixAgeAssuranceConfig : PallixDataAbstract
{
    public virtual bool LegacyAgeGate => GetBool("legacy_agegate", false);

    public override string ToString() =>
        $"{nameof(PallixAgeAssuranceConfig)}(Experiment={Experiment}, Variant={Variant}, LegacyAgeGate={LegacyAgeGate}, )";
}
