/*
 * Puts several data stores behind one typed interface, with a cache per value type and listeners
 * per key. The typed setters all end in CacheContractSet, which updates the cache, then the
 * stores, then calls the listeners. The typed getters all end in CacheContractGet, which turns to
 * the stores only when the cache has no entry. The constructor registers the stores, Awake then
 * decides whether the cache is used, and Destroy asks the stores to save. The caches, the store
 * list and the listener table are shared by these methods without locks.
 */
using System.Globalization;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Persistence;

/// <summary>The studio's key-value store. Must be used on the main thread.</summary>
/// <remarks>
/// Values are cached after the first read. Each write goes to all underlying stores in order, and a read uses the first store that contains
/// the key.
/// </remarks>
public class PersistencyService : AbstractService, IPersistencyService
{
    /// <summary>
    /// A key stays in the table with a null delegate after its last listener is removed, so callers
    /// must check for null.
    /// </summary>
    private readonly Dictionary<string, OnKeyChangedEvent?> _eventListeners = [];
    /// <summary>
    /// The order is the read priority: FindStoreWithKey stops at the first match.
    /// </summary>
    private readonly List<IDataStoreAdapter> _adapters = [];
    private readonly Dictionary<string, int> _cacheIntValues = [];
    private readonly Dictionary<string, float> _cacheFloatValues = [];
    private readonly Dictionary<string, long> _cacheLongValues = [];
    private readonly Dictionary<string, bool> _cacheBoolValues = [];
    /// <summary>
    /// Null is a valid cached string here. TryGetValue tells it apart from a key that has not been
    /// cached.
    /// </summary>
    private readonly Dictionary<string, string?> _cacheStringValues = [];

    /// <summary>The keys for which a warning about a large string has already been logged.</summary>
    private readonly HashSet<string> _largeKeys = [];
    private bool _useLocalCache = true;

    public PersistencyService(IDataStoreAdapter[] backEndDBs)
    {
        foreach (var adapter in backEndDBs)
        {
            AddDatabase(adapter);
        }
    }

    /// <summary>Never raised, because the data stores of this program do not report failures.</summary>
    public event EventHandler<AdapterFailedEventArgs>? OnAdapterFailed
    {
        add { }
        remove { }
    }

    /// <summary>
    /// Appends the store with the lowest read priority; a store that is already registered keeps
    /// its place. Add stores before the first read, because a default that was cached for a missing
    /// key is returned without searching a store added later.
    /// </summary>
    public void AddDatabase(IDataStoreAdapter adapter)
    {
        if (!_adapters.Contains(adapter))
        {
            logger.Debug("Adding database: " + adapter.GetType().Name);
            _adapters.Add(adapter);
        }
    }

    public void RemoveDatabase(IDataStoreAdapter adapter)
    {
        if (_adapters.Remove(adapter))
        {
            logger.Debug("Removing database: " + adapter.GetType().Name);
        }
    }

    /// <summary>Does nothing, because every write goes to all data stores immediately.</summary>
    public void SyncDatabases()
    {
    }

    public void Awake()
    {
        // If the setting cannot be read, the method returns early and the cache stays on, which is
        // the field's initial value.
        if (!Settings.GetInstance().TryGet(
            PersistencyServiceConsts.Context.Name, PersistencyServiceConsts.Context.KeyDisableLocalCache, out bool isDisabled, out var error))
        {
            logger.Warn(error);
            return;
        }

        // The setting is phrased negatively, so true turns the cache off. Entries cached before
        // this point are then ignored, and reads go to the stores.
        _useLocalCache = !isDisabled;
        logger.Debug("Local cache disabled? {0}", isDisabled);
    }

    public void Start() => logger.Info("Databases set up and ready!");

    public void Destroy() => PersistData();

    /// <summary>
    /// A missing key yields null, and null plus a callback is just that callback. Adding the same
    /// callback twice makes it run twice per write.
    /// </summary>
    public void AddListener(string key, OnKeyChangedEvent callback) =>
        _eventListeners[key] = _eventListeners.GetValueOrDefault(key) + callback;

    public void RemoveListener(string key, OnKeyChangedEvent callback)
    {
        if (_eventListeners.TryGetValue(key, out var listeners))
        {
            // Removes one occurrence of the callback, the last one added. The result is null when
            // none remain.
            _eventListeners[key] = listeners - callback;
        }
    }

    public void SetFloat(string key, float valueToSet, bool flush) =>
        CacheContractSet(key, _cacheFloatValues, valueToSet, adapter => adapter.SetFloat(key, valueToSet, flush));

    public void SetLong(string key, long valueToSet, bool flush) =>
        CacheContractSet(key, _cacheLongValues, valueToSet, adapter => adapter.SetLong(key, valueToSet, flush));

    public void SetInt(string key, int valueToSet, bool flush) =>
        CacheContractSet(key, _cacheIntValues, valueToSet, adapter => adapter.SetInt(key, valueToSet, flush));

    public void SetString(string key, string? valueToSet, bool flush)
    {
        // A null string has no length, so the comparison is false. Add runs only for strings over
        // the limit and returns false for a known key, which limits the warning to one per key:
        // 10240 characters pass silently, 10241 warn once. The value is stored either way.
        if (valueToSet?.Length > PersistencyServiceConsts.DataSizeWarningLimitInBytes && _largeKeys.Add(key))
        {
            // Dividing by a float keeps the decimals: 10240 / 1024f is logged as 10.00.
            var limit = (PersistencyServiceConsts.DataSizeWarningLimitInBytes / 1024f).ToString("F2", CultureInfo.InvariantCulture);
            logger.Warn($"You are setting a data is larger than {limit}KB for key '{key}'. " +
                "Please use a dedicated persistent file for this instead of using PersistencyService.");
        }

        CacheContractSet(key, _cacheStringValues, valueToSet, adapter => adapter.SetString(key, valueToSet, flush));
    }

    /// <summary>
    /// Shares the string cache with SetString, so GetString can return the secret from memory
    /// without decryption. Listeners receive the plain text too.
    /// </summary>
    public void SetSecret(string key, string? valueToSet, bool flush) =>
        CacheContractSet(key, _cacheStringValues, valueToSet, adapter => adapter.SetSecret(key, valueToSet, flush));

    public void SetBool(string key, bool valueToSet, bool flush) =>
        CacheContractSet(key, _cacheBoolValues, valueToSet, adapter => adapter.SetBool(key, valueToSet, flush));

    public void Remove(string key)
    {
        // The type under which the key was used is unknown here, so all five caches are cleared.
        // An entry left behind would still be returned by its getter after the stores have dropped
        // the key.
        _cacheIntValues.Remove(key);
        _cacheFloatValues.Remove(key);
        _cacheLongValues.Remove(key);
        _cacheBoolValues.Remove(key);
        _cacheStringValues.Remove(key);
        _adapters.ForEach(adapter => adapter.Remove(key));
    }

    public void DeleteAll()
    {
        _adapters.ForEach(static adapter => adapter.DeleteAll());
        _cacheIntValues.Clear();
        _cacheFloatValues.Clear();
        _cacheLongValues.Clear();
        _cacheBoolValues.Clear();
        _cacheStringValues.Clear();
    }

    public void PersistData() => _adapters.ForEach(static adapter => adapter.PersistData());

    /// <summary>
    /// Bypasses the cache, since that may hold a default for a key that no store contains.
    /// </summary>
    public bool HasKey(string key) => FindStoreWithKey(key) != null;

    public float GetFloat(string key, float def) =>
        CacheContractGet(key, _cacheFloatValues, def, static (adapter, key, def) => adapter.GetFloat(key, def));

    public long GetLong(string key, long def) =>
        CacheContractGet(key, _cacheLongValues, def, static (adapter, key, def) => adapter.GetLong(key, def));

    public int GetInt(string key, int def) =>
        CacheContractGet(key, _cacheIntValues, def, static (adapter, key, def) => adapter.GetInt(key, def));

    public string? GetString(string key, string? def) =>
        CacheContractGet(key, _cacheStringValues, def, static (adapter, key, def) => adapter.GetString(key, def));

    public bool GetBool(string key, bool def) =>
        CacheContractGet(key, _cacheBoolValues, def, static (adapter, key, def) => adapter.GetBool(key, def));

    public void Dump() => _adapters.ForEach(static adapter => adapter.Dump());

    /// <summary>Logs access to an entry, to find out which code reads or writes it.</summary>
    protected void LogTypeValue<T>(string purpose, string key, T value) =>
        logger.Debug("Entry type={0}, purpose={1}, key={2}, value={3}", typeof(T).Name, purpose, key, value);

    private IDataStoreAdapter? FindStoreWithKey(string key)
    {
        foreach (var adapter in _adapters)
        {
            if (adapter.HasKey(key))
            {
                return adapter;
            }
        }

        return null;
    }

    /// <summary>
    /// Reads a value from the cache or the data stores. The default value of a missing key is cached as well, so that the data stores are
    /// searched only once.
    /// </summary>
    private T CacheContractGet<T>(
        string key, Dictionary<string, T> cacheStorage, T defaultValue, Func<IDataStoreAdapter, string, T, T> getter)
    {
        if (_useLocalCache && cacheStorage.TryGetValue(key, out var cachedValue))
        {
            return cachedValue;
        }

        var store = FindStoreWithKey(key);
        // The default is passed on because the store may hold the key as another type. Later
        // stores are not asked in that case.
        var value = store == null ? defaultValue : getter(store, key, defaultValue);
        if (_useLocalCache)
        {
            // For a missing key, GetInt(key, 5) caches 5, and a following GetInt(key, 7) returns 5
            // until the key is written or removed.
            cacheStorage[key] = value;
        }

        return value;
    }

    /// <summary>Writes a value to the cache and to all data stores, and calls the listeners that are registered for the key.</summary>
    private void CacheContractSet<T>(string key, Dictionary<string, T> cacheStorage, T value, Action<IDataStoreAdapter> setter)
    {
        if (_useLocalCache)
        {
            // Done before the listeners run, so a listener that reads the key gets the new value.
            cacheStorage[key] = value;
        }

        _adapters.ForEach(setter);
        // Runs on every write, even if the value is unchanged, and before the setter returns.
        FireEvent(key, value);
    }

    private void FireEvent(string key, object? value)
    {
        if (_eventListeners.TryGetValue(key, out var listeners))
        {
            listeners?.Invoke(key, value);
        }
    }
}
