namespace Vrelworks.Framework.Services.Persistence.Adapters;

/// <summary>Writes values to a data store. A flushed write is not lost, even if the program ends immediately after the call.</summary>
public interface IWDataStore
{
    void SetFloat(string key, float valueToSet, bool flush);

    void SetLong(string key, long valueToSet, bool flush);

    void SetInt(string key, int valueToSet, bool flush);

    void SetString(string key, string? valueToSet, bool flush);

    /// <summary>
    /// Stores a string in encrypted form, which <see cref="IRDataStore.GetString"/> decrypts. Data stores without encryption store it like
    /// any other string.
    /// </summary>
    void SetSecret(string key, string? valueToSet, bool flush) => SetString(key, valueToSet, flush);

    void SetBool(string key, bool valueToSet, bool flush);

    void Remove(string key);

    void DeleteAll();

    /// <summary>Writes all earlier changes to disk.</summary>
    void PersistData();
}

/// <summary>Reads values from a data store. Returns the default value if there is no value of the requested type.</summary>
public interface IRDataStore
{
    /// <summary>Returns whether a value of any type is stored under the key.</summary>
    bool HasKey(string key);

    float GetFloat(string key, float def);

    long GetLong(string key, long def);

    int GetInt(string key, int def);

    string? GetString(string key, string? def);

    bool GetBool(string key, bool def);

    void Dump();
}

/// <summary>A data store that the persistence service uses.</summary>
public interface IDataStoreAdapter : IWDataStore, IRDataStore;

/// <summary>Describes why a data store failed.</summary>
public class AdapterFailedEventArgs(IDictionary<string, object?> payload) : EventArgs
{
    public IDictionary<string, object?> Payload => payload;
}
