using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Hands out the identifiers of the device as far as that is allowed. Main thread only.</summary>
public interface IKRVNPersonalDataAccessService : IService
{
    /// <summary>Raised once, when all identifiers can be read or have been given up.</summary>
    event Action? OnServiceInitialized;

    DataAccessLinks DataLinks { get; }

    object? GetData(string? dataKey);

    IPersonalDataAccessProvider? GetDataAccessProvider(string? inputPersonalDataAccessProviderKey);

    /// <summary>Adds a provider before the start. The first one of a key stays.</summary>
    void AddDataAccessProvider(IPersonalDataAccessProvider? personalDataAccessProvider);

    void RemoveDataAccessProvider(string? dataKey);

    bool HasDataAccessProvider(string? dataKey);
}
