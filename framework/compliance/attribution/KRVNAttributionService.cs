/*
 * Keeps the record of when this installation began and passes game events on to the registered
 * attribution providers. Awake reads the setting and the first-install flag, and Start relies on
 * both, so Awake has to run first. Start registers the provider if the platform has one, loads or
 * creates the record, hands the analytics service to the static helper, and then wakes and starts
 * the providers. Registering and sending events go through the provider dictionary, so they have
 * no effect while it is empty, as before Start and after Destroy.
 */
using Outside;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Consts = Vrelworks.Framework.Services.Compliance.KRVNAttributionServiceConsts;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <inheritdoc cref="IKRVNAttributionService"/>
/// <remarks>Platforms without ad-network attribution have no provider, so events are not reported there.</remarks>
public class KRVNAttributionService : AbstractService, IKRVNAttributionService
{
    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    [ServiceDependency(typeof(IAnalyticsService))]
    private readonly IAnalyticsService? _analyticsService = null;

    private readonly Dictionary<string, IAttributionProvider> _attributionProviders = new(StringComparer.Ordinal);
    /// <summary>
    /// This value stands when the setting is absent, so the provider is left out only if the
    /// setting names another manager.
    /// </summary>
    private IOS14SKANManagedByProvider _conversionValueManager = IOS14SKANManagedByProvider.VX_CUSTOM;

    public event Action<string>? OnApplicationAttributionSignalSent
    {
        add { }
        remove { }
    }

    public bool IsFirstInstallSession { get; private set; }

    internal KRVNAppAttributionData? AppAttributionData { get; private set; }

    public void Awake()
    {
        if (Settings.GetInstance().TryGet(Consts.Context.Name, Consts.Context.IOS14SKANManagedBy, out IOS14SKANManagedByProvider managedBy))
        {
            _conversionValueManager = managedBy;
        }

        IsFirstInstallSession = _userService!.IsFirstInstall();
    }

    public void Start()
    {
        // Both conditions must hold. With the setting at ADJUST, for example, the dictionary stays
        // empty and SendAttributionEvent loops over nothing.
        if (PlatformServices.InstallAttribution is { } platform && _conversionValueManager == IOS14SKANManagedByProvider.VX_CUSTOM)
        {
            _attributionProviders[AppleSKANAttributionProvider.ProviderId] = new AppleSKANAttributionProvider(this, _persistencyService!, platform);
        }

        // A first-install session skips the read, so a record already in storage is ignored and
        // then overwritten by the new one.
        AppAttributionData = IsFirstInstallSession
            ? null
            : _persistencyService!.Read<KRVNAppAttributionData>(Consts.PersistencyAppAttributionData);
        AppAttributionData ??= CreateAppAttributionData();
        // Must come before the loop below, because the helper drops whatever is tracked while it
        // has no service.
        KRVNAttributionServiceAnalyticsHelper.Init(_analyticsService!);
        foreach (var provider in _attributionProviders.Values)
        {
            provider.Awake();
            provider.Start();
        }
    }

    public void Destroy()
    {
        AppAttributionData = null;
        foreach (var provider in _attributionProviders.Values)
        {
            provider.Destroy();
        }

        _attributionProviders.Clear();
    }

    /// <summary>
    /// Gives -1 before Start and after Destroy, when no record is loaded. An older installation
    /// without a stored record gets the default date, 1451606400.
    /// </summary>
    public long GetFirstInstallTimestamp() => AppAttributionData?.FirstInstallTime ?? -1;

    /// <summary>
    /// An ID with no registered provider is ignored without an error.
    /// </summary>
    public void RegisterAttributionEvent(string providerId, string? eventKey, object? defaultEventValue) =>
        _attributionProviders.GetValueOrDefault(providerId)?.RegisterAttributionProviderEvent(eventKey, defaultEventValue);

    public void SendAttributionEvent(string eventKey, IDictionary<string, object>? parameters)
    {
        foreach (var provider in _attributionProviders.Values)
        {
            provider.SendAttributionProviderEvent(eventKey, parameters);
        }
    }

    /// <summary>Creates and stores the attribution data of this installation. Later starts only read this data.</summary>
    private KRVNAppAttributionData CreateAppAttributionData()
    {
        // An installation that is not new but has no data is older than this attribution system.
        var installation = new KRVNAppAttributionData
        {
            FirstInstallTime = IsFirstInstallSession ? DateTimeUtils.GetCurrentEpochSeconds() : Consts.DefaultAttributionTimestamp,
            SystemVersion = IsFirstInstallSession ? Consts.CurrentAttributionSystemVersion : KRVNAttributionSystemVersion.Version1,
        };
        // The result of the write is not checked. The record is returned either way, so this
        // session has its data even if storage fails.
        _persistencyService!.Persist(Consts.PersistencyAppAttributionData, installation);
        return installation;
    }
}
