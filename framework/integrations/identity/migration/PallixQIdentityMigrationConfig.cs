using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The experiment variant that determines whether the player's account is migrated.</summary>
public class PallixQIdentityMigrationConfig : PallixDataAbstract
{
    public bool IsOptimized => Variant == "Optimized";

    public virtual bool MigrationEnabled => GetBool("migration_enabled", false);
}

/// <summary>Overrides values of the experiment that determines whose accounts are migrated, for testing.</summary>
public class PallixQIdentityMigrationConfigDebug : PallixQIdentityMigrationConfig
{
    private PallixQIdentityMigrationConfig? _parent;

    public string? VariantOverride { get; set; }

    public string? ExperimentOverride { get; set; }

    public bool? MigrationEnabledOverride { get; set; }

    public override string? Variant => VariantOverride ?? _parent?.Variant;

    public override string? Experiment => ExperimentOverride ?? _parent?.Experiment;

    public override bool MigrationEnabled => MigrationEnabledOverride ?? _parent?.MigrationEnabled ?? false;

    public void SetParent(PallixQIdentityMigrationConfig parent) => _parent = parent;
}
