using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence.Adapters;

namespace Vrelworks.Framework.Services.Persistence;

/// <summary>Hears of each write of a key, with the value as it was written.</summary>
public delegate void OnKeyChangedEvent(object key, object? value);

/// <summary>Typed values under keys, kept between runs. Each type has its own reads and writes; values are never converted.</summary>
public interface IPersistencyService : IService
{
    event EventHandler<AdapterFailedEventArgs>? OnAdapterFailed;

    void AddListener(string key, OnKeyChangedEvent callback);

    void RemoveListener(string key, OnKeyChangedEvent callback);

    void SetFloat(string key, float valueToSet, bool flush);

    void SetLong(string key, long valueToSet, bool flush);

    void SetInt(string key, int valueToSet, bool flush);

    void SetString(string key, string? valueToSet, bool flush);

    void SetBool(string key, bool valueToSet, bool flush);

    /// <summary>Removes a key without telling its listeners.</summary>
    void Remove(string key);

    void DeleteAll();

    /// <summary>Everything written so far is on permanent storage when this returns.</summary>
    void PersistData();

    bool HasKey(string key);

    float GetFloat(string key, float def);

    long GetLong(string key, long def);

    int GetInt(string key, int def);

    string? GetString(string key, string? def);

    bool GetBool(string key, bool def);

    void Dump();
}

/// <summary>A store that can take over the contents of another one.</summary>
public interface IDataStoreAdapterMigration
{
    void MigrateFrom(IDataStoreAdapter dataStoreAdapter, bool force);
}

public static class PersistencyServiceConsts
{
    /// <summary>Longer texts are stored with a warning; counted in characters.</summary>
    public const int DataSizeWarningLimitInBytes = 10240;

    public static class Context
    {
        public const string Name = "PersistencyService";
        public const string KeyDisableLocalCache = "PersistencyDisableLocalCache";
    }
}
