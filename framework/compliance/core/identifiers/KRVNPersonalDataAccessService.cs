/*
 * Keeps one provider per identifier key and reads identifiers through it on request. Adding a
 * provider also queues its key if it needs initialization. Start adds the built-in providers and
 * then works through the queue, and OnServiceInitialized is raised when the queue is empty.
 */
using Vrelworks.Framework.Core.Services.Base;
using Consts = Vrelworks.Framework.Services.Compliance.KRVNCoreComplianceServiceConts;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <inheritdoc cref="IKRVNPersonalDataAccessService"/>
public class KRVNPersonalDataAccessService : AbstractService, IKRVNPersonalDataAccessService
{
    /// <summary>
    /// Keys are compared ordinally, so upper and lower case matter.
    /// </summary>
    private readonly Dictionary<string, IPersonalDataAccessProvider> _dataAccessProviders = new(StringComparer.Ordinal);
    /// <summary>
    /// Keys of providers whose initialization has not ended yet. The service is ready when this
    /// list is empty.
    /// </summary>
    private readonly List<string> _initializeProviderInProgressList = [];

    public event Action? OnServiceInitialized;

    public DataAccessLinks DataLinks { get; } = new();

    /// <summary>Always returns true, because devices have identifiers on all of the game's platforms.</summary>
    public static bool IsValidPlatform() => true;

    /// <summary>
    /// Null can mean a null key, an unknown key or a device without this identifier.
    /// </summary>
    public object? GetData(string? dataKey) => GetDataAccessProvider(dataKey)?.Data();

    public IPersonalDataAccessProvider? GetDataAccessProvider(string? inputPersonalDataAccessProviderKey) =>
        inputPersonalDataAccessProviderKey == null ? null : _dataAccessProviders.GetValueOrDefault(inputPersonalDataAccessProviderKey);

    public void AddDataAccessProvider(IPersonalDataAccessProvider? personalDataAccessProvider)
    {
        var key = personalDataAccessProvider?.Key;
        // The first provider for a key wins. Returning here also keeps a rejected duplicate from
        // being queued.
        if (string.IsNullOrEmpty(key) || !_dataAccessProviders.TryAdd(key, personalDataAccessProvider!))
        {
            return;
        }

        if (personalDataAccessProvider!.HasInitializer())
        {
            logger.Debug("Adding DataAccessProvider to queue to initialize it: {0}", key);
            _initializeProviderInProgressList.Add(key);
        }
    }

    /// <summary>
    /// Leaves a queued key in the list. InitializeProviders then counts it as failed.
    /// </summary>
    public void RemoveDataAccessProvider(string? dataKey)
    {
        if (dataKey != null)
        {
            _dataAccessProviders.Remove(dataKey);
        }
    }

    public bool HasDataAccessProvider(string? dataKey) => GetDataAccessProvider(dataKey) != null;

    public void Awake()
    {
    }

    public void Start()
    {
        if (!Settings.GetInstance().HasContext(Consts.Context.Name))
        {
            // The service still starts, because its only setting has a default value.
            logger.Fatal($"The context '{Consts.Context.Name}' is not defined. KRVNCoreCompliance will not be initialized.");
        }

        // A provider that was added earlier under the same key stays in place, so callers can
        // replace a built-in one before Start.
        AddDataAccessProvider(new DeviceIdAccessProvider());
        AddDataAccessProvider(new PlatformAdvertisingIdAccessProvider());
        var useAppSetId = Consts.Context.ReadBoolSetting(logger, Consts.Context.UseAppSetIDForVendorID, defaultValue: true);
        AddDataAccessProvider(new PlatformVendorIdAccessProvider(useAppSetId));
        // Must follow the additions, because it handles only keys that are already queued.
        InitializeProviders();
    }

    public void Destroy()
    {
    }

    private void InitializeProviders()
    {
        if (_initializeProviderInProgressList.Count == 0)
        {
            logger.Debug("No DataAccessProvider needed to initialize. Service is ready.");
            // Raised while Start is still running, so subscribers must be attached before the
            // service is loaded.
            OnServiceInitialized?.Invoke();
            return;
        }

        logger.Debug("Initializing DataAccessProviders.");

        // Providers remove themselves from the list as soon as they are initialized, so the loop needs a copy.
        foreach (var key in _initializeProviderInProgressList.ToArray())
        {
            logger.Debug("Initializing DataAccessProvider: {0}", key);
            // A provider can disappear between being queued and this point. Reporting it as failed
            // removes its key, without which the list would never become empty.
            if (GetDataAccessProvider(key) is { } provider)
            {
                provider.Initialize((isSuccess, error) => HandleProviderInitialized(key, isSuccess, error));
            }
            else
            {
                HandleProviderInitialized(key, isSuccess: false, "The provider has been removed.");
            }
        }
    }

    /// <summary>
    /// Called when the initialization of a provider has succeeded or failed. Raises <see cref="OnServiceInitialized"/> after the last one.
    /// </summary>
    private void HandleProviderInitialized(string key, bool isSuccess, string? error)
    {
        logger.Debug(
            "Initialization of DataAccessProvider completed {0}, with status: {1} {2}", key, isSuccess ? "Success" : "Failure", error);
        // A failure counts as finished too, so one broken provider does not hold up the service.
        // With two keys queued, the first callback leaves one and the second leaves none and
        // raises the event. A repeated callback finds no key to remove, so it cannot raise the
        // event again.
        if (_initializeProviderInProgressList.Remove(key) && _initializeProviderInProgressList.Count == 0)
        {
            logger.Debug("All DataAccessProvider has been initialized. Service is ready.");
            OnServiceInitialized?.Invoke();
        }
    }
}
