using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.Qdk.Pallix;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

public class PallixPrefetchService : AbstractService, IPallixPrefetchService
{
    [ServiceDependency(typeof(IQdkService))]
    private readonly IQdkService? _qdkService = null;

    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    private readonly IPallixPrefetchServiceInternal _internal = new PallixPrefetchServiceInternal();

    public event Action? OnFetched
    {
        add => _internal.OnFetched += value;
        remove => _internal.OnFetched -= value;
    }

    public bool DidQueriedOnce => _internal.DidQueriedOnce;

    public bool InProgress => _internal.InProgress;

    public PallixInfraConfig? InfraConfig => _internal.InfraConfig;

    public PallixAssignments? Assignments => _internal.Assignments;

    public bool PrefetchEnabled => _internal.PrefetchEnabled;

    public void Awake()
    {
        _internal.SetContext(Settings.GetInstance());
        _internal.SetQdkService(_qdkService!);
        _internal.SetPersistencyService(_persistencyService!);
    }

    public void Start() => _internal.Initialize();

    public void Destroy()
    {
    }

    public void Fetch() => _internal.Fetch();

    public bool WhenFetched(Action onComplete, bool ignoreCache) => _internal.WhenFetched(onComplete, ignoreCache);

    public bool IsAssignmentValid(
        PallixAssignments? assignments, string configName, [NotNullWhen(true)] out PallixAssignment? assignment) =>
        _internal.IsAssignmentValid(assignments, configName, out assignment);

    public void RegisterAttributeCallback(Action<IDictionary<string, string>> callback) => _internal.RegisterAttributeCallback(callback);

    public T? GetConfigFromAssignment<T>(string? configName)
        where T : PallixDataAbstract, new() => _internal.GetConfigFromAssignment<T>(configName);
}
