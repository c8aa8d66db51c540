using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The id under which the publisher knows the player, as digits.</summary>
public interface IQidService : IService
{
    /// <summary>Raised when the player turns out to have another id than the one that was known, before it takes its place.</summary>
    event EventHandler<QidChangedEventArgs>? OnChanged;

    void SetQdkService(IQdkService qdkService);

    void SetQIdentityService(IQIdentityService qIdentityService);

    /// <summary>From now on a player of the identity service has the id of his account there.</summary>
    void Initialize();

    /// <summary>Calls one of both, at once when the id is known.</summary>
    void Get(Action<string>? success, Action? error);

    /// <summary>The player's id, at once when it is known; null when there is none to be had.</summary>
    Task<string?> GetAsync();

    /// <summary>The id that is known; asks nobody.</summary>
    string? GetPersistedQid();
}
