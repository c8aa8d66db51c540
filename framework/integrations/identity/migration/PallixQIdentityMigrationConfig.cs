using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Whether players of this variant are brought over.</summary>
public class PallixQIdentityMigrationConfig : PallixDataAbstract
{
    public bool IsOptimized => Variant == "Optimized";

    public virtual bool MigrationEnabled => GetBool("migration_enabled", false);
}

/// <summary>Puts other values in the place of those that the experiment gives.</summary>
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
