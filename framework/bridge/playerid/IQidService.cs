using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Provides the player's publisher ID (QID), which is a string of digits.</summary>
public interface IQidService : IService
{
    /// <summary>Raised when the player's ID changes, before the new ID is stored.</summary>
    event EventHandler<QidChangedEventArgs>? OnChanged;

    void SetQdkService(IQdkService qdkService);

    void SetQIdentityService(IQIdentityService qIdentityService);

    /// <summary>Starts using the identity service. Players with an identity service account then use the ID of that account.</summary>
    void Initialize();

    /// <summary>
    /// Passes the player's ID to the first callback, or calls the second callback if the ID cannot be determined. Can call back before this
    /// method returns.
    /// </summary>
    /// <remarks>If the identity service is still signing the player in, waits for the result, even if an ID is already stored.</remarks>
    void Get(Action<string>? success, Action? error);

    /// <summary>Returns the player's publisher ID (QID), or null if it is not available.</summary>
    Task<string?> GetAsync();

    /// <summary>Returns the stored publisher ID (QID) without sending a request, or null if no ID is stored.</summary>
    string? GetPersistedQid();
}
