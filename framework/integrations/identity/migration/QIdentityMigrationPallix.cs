using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Fetches the experiment that determines whose accounts are migrated.</summary>
public class QIdentityMigrationPallix : PallixFetchInternalAbstract
{
    public const string ConfigName = "all_vrel_qis_migration";

    public PallixQIdentityMigrationConfig? MigrationConfig { get; private set; }

    public override void Initialize()
    {
        base.Initialize();
        Fetch();
    }

    protected override IReadOnlyList<string> GetConfigNames() => [ConfigName];

    protected override string GetPersistencyAssignmentsCacheKey() => "qidentity_data_assignments_cache";

    protected override void OnAssigmentResultSet(PallixAssignments result) =>
        MigrationConfig = GetConfigFromAssignment<PallixQIdentityMigrationConfig>(result, ConfigName);
}
