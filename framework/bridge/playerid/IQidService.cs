using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The id under which the publisher knows the player, as digits.</summary>
public interface IQidService : IService
{
    /// <summary>Calls one of both, at once when the id is known.</summary>
    void Get(Action<string>? success, Action? error);

    /// <summary>As the other; null when there is no id to be had.</summary>
    Task<string?> GetAsync();

    /// <summary>The id that is known; asks nobody.</summary>
    string? GetPersistedQid();
}
