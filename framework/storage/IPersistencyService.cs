using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence.Adapters;

namespace Vrelworks.Framework.Services.Persistence;

/// <summary>Hears of each write of a key, with the value as it was written.</summary>
public delegate void OnKeyChangedEvent(object key, object? value);

/// <summary>Typed values under keys, kept between runs. Each type has its own reads and writes; values are never converted. Removing tells no listener.</summary>
public interface IPersistencyService : IService, IWDataStore, IRDataStore
{
    event EventHandler<AdapterFailedEventArgs>? OnAdapterFailed;

    void AddListener(string key, OnKeyChangedEvent callback);

    void RemoveListener(string key, OnKeyChangedEvent callback);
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
