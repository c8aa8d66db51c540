using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Provides the device identifiers that the game is allowed to read. Must be used on the main thread.</summary>
public interface IKRVNPersonalDataAccessService : IService
{
    /// <summary>Raised once, when all providers of device identifiers have been initialized, successfully or not.</summary>
    event Action? OnServiceInitialized;

    DataAccessLinks DataLinks { get; }

    object? GetData(string? dataKey);

    IPersonalDataAccessProvider? GetDataAccessProvider(string? inputPersonalDataAccessProviderKey);

    /// <summary>
    /// Adds a provider of a device identifier. Must be called before the service starts. If there is already a provider with this key, does
    /// nothing.
    /// </summary>
    void AddDataAccessProvider(IPersonalDataAccessProvider? personalDataAccessProvider);

    void RemoveDataAccessProvider(string? dataKey);

    bool HasDataAccessProvider(string? dataKey);
}
