namespace Vrelworks.Framework.Services.KVStore;

/// <summary>A value of the key-value store, as the backend returned it.</summary>
public readonly record struct KVStoreData(IReadOnlyDictionary<string, object?> Data);
