using Nexo;
using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Fetches all experiments about policies in one request, together with the experiments that a game adds.</summary>
internal sealed class PallixPrefetchServiceInternal : PallixFetchInternalAbstract, IPallixPrefetchServiceInternal
{
    private static readonly string[] DefaultConfigNames =
    [
        ComplianceServiceConsts.DefaultPallixInfraConfigName,
        ComplianceServiceConsts.DefaultPallixUAConfigName,
        ComplianceServiceConsts.DefaultPallixCMPAdConsentConfigName,
        ComplianceServiceConsts.DefaultPallixCCPAConfigName,
        ComplianceServiceConsts.DefaultPallixVPPAConfigName,
        ComplianceServiceConsts.DefaultPallixUKAADCConfigName,
        ComplianceServiceConsts.DefaultPallixAgeAssuranceConfigName,
    ];

    private readonly List<Action<IDictionary<string, string>>> _attributeCallbacks = [];
    private string[] _configNames = DefaultConfigNames;

    public PallixInfraConfig? InfraConfig { get; private set; }

    public bool PrefetchEnabled { get; private set; } = true;

    protected override bool ForceQdkLogin => true;

    public override void Initialize()
    {
        // The base class requires an environment. ReadSettings replaces it if the game has configured another one.
        SetPallixEnvironment(ComplianceServiceConsts.DefaultPallixEnvironment);
        base.Initialize();
        ReadSettings();
        if (PrefetchEnabled)
        {
            logger.Debug("Prefetching configs...");
            Fetch();
        }
    }

    public void RegisterAttributeCallback(Action<IDictionary<string, string>> callback)
    {
        logger.Debug("Added attribute callback for Pallix.");
        _attributeCallbacks.Add(callback);
    }

    protected override IReadOnlyList<string> GetConfigNames() => _configNames;

    protected override string GetPersistencyAssignmentsCacheKey() => ComplianceServiceConsts.PersistencyAssignmentsCache;

    protected override Dictionary<string, string> GetAttributes()
    {
        var attributes = base.GetAttributes();
        _attributeCallbacks.ForEach(callback => SafeInvoker.Run(callback, attributes));
        return attributes;
    }

    protected override void OnAssigmentResultSet(PallixAssignments result) =>
        InfraConfig = GetConfigFromAssignment<PallixInfraConfig>(result, ComplianceServiceConsts.DefaultPallixInfraConfigName);

    private void ReadSettings()
    {
        PrefetchEnabled = ReadSetting(ComplianceServiceConsts.Context.KeyPrefetchPallixConfig, PrefetchEnabled);
        logger.Debug("Prefetch = {0}", PrefetchEnabled);

        var additionalNames = ReadSetting<string[]>(ComplianceServiceConsts.Context.KeyPrefetchAdditionalPallixConfigNames, [])
            .Where(static name => !string.IsNullOrEmpty(name)).ToArray();
        _configNames = [.. DefaultConfigNames.Union(additionalNames)];
        logger.Debug("Prefetch Config Names = " + (additionalNames.Length == 0 ? "N/A" : string.Join(", ", additionalNames)));

        var environment = ReadSetting(
            ComplianceServiceConsts.Context.KeyPallixEnvironment, ComplianceServiceConsts.DefaultPallixEnvironment);
        SetPallixEnvironment(environment);
        logger.Debug("Pallix Environment = {0}", environment);
    }

    private T ReadSetting<T>(string key, T defaultValue)
    {
        if (Context!.TryGet<T>(ComplianceServiceConsts.Context.Name, key, out var value, out var reason))
        {
            return value;
        }

        logger.Warn(reason!);
        return defaultValue;
    }
}
