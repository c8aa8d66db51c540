using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence.Adapters;

namespace Vrelworks.Framework.Services.Persistence;

/// <summary>Called after each write of a key, with the written value.</summary>
public delegate void OnKeyChangedEvent(object key, object? value);

/// <summary>
/// Stores typed values by key across program runs. A value must be read as the type that was written. Listeners are not notified when a key
/// is removed.
/// </summary>
public interface IPersistencyService : IService, IWDataStore, IRDataStore
{
    event EventHandler<AdapterFailedEventArgs>? OnAdapterFailed;

    void AddListener(string key, OnKeyChangedEvent callback);

    void RemoveListener(string key, OnKeyChangedEvent callback);
}

/// <summary>A data store that can import the contents of another one.</summary>
public interface IDataStoreAdapterMigration
{
    void MigrateFrom(IDataStoreAdapter dataStoreAdapter, bool force);
}

public static class PersistencyServiceConsts
{
    /// <summary>The length above which storing a string logs a warning. Despite the name, it is measured in characters.</summary>
    public const int DataSizeWarningLimitInBytes = 10240;

    public static class Context
    {
        public const string Name = "PersistencyService";
        public const string KeyDisableLocalCache = "PersistencyDisableLocalCache";
    }
}
