namespace Vrelworks.Framework.Services.Persistence.Adapters;

/// <summary>The writing half of a store. With flush the value outlives the program when the call returns.</summary>
public interface IWDataStore
{
    void SetFloat(string key, float valueToSet, bool flush);

    void SetLong(string key, long valueToSet, bool flush);

    void SetInt(string key, int valueToSet, bool flush);

    void SetString(string key, string? valueToSet, bool flush);

    /// <summary>
    /// Writes a text that nobody can read on the disk; <see cref="IRDataStore.GetString"/> reads it. A store that hides nothing keeps it as any other.
    /// </summary>
    void SetSecret(string key, string? valueToSet, bool flush) => SetString(key, valueToSet, flush);

    void SetBool(string key, bool valueToSet, bool flush);

    void Remove(string key);

    void DeleteAll();

    /// <summary>Puts every earlier write on permanent storage.</summary>
    void PersistData();
}

/// <summary>The reading half of a store; a read gives the default where there is no value of the asked type.</summary>
public interface IRDataStore
{
    /// <summary>Whether there is an entry of any type.</summary>
    bool HasKey(string key);

    float GetFloat(string key, float def);

    long GetLong(string key, long def);

    int GetInt(string key, int def);

    string? GetString(string key, string? def);

    bool GetBool(string key, bool def);

    void Dump();
}

/// <summary>One store behind the persistence service.</summary>
public interface IDataStoreAdapter : IWDataStore, IRDataStore;

/// <summary>Names what failed in a store.</summary>
public class AdapterFailedEventArgs(IDictionary<string, object?> payload) : EventArgs
{
    public IDictionary<string, object?> Payload => payload;
}
