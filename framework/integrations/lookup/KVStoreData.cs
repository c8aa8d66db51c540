namespace Vrelworks.Framework.Services.KVStore;

/// <summary>A value as it was found.</summary>
public readonly record struct KVStoreData(IReadOnlyDictionary<string, object?> Data);
