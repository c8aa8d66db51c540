using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Provides the player's authentication tokens and the stores' product catalogue from the studio's proxy.</summary>
/// <remarks>Each method with callbacks calls exactly one of them, on the main thread.</remarks>
public interface IQH4ProxyService : IService
{
    /// <summary>The ID that the publisher has assigned to the game.</summary>
    string? QuenzaAppId { get; }

    /// <summary>Provides the player's token for the publisher's services, and requests a new one if necessary.</summary>
    void GetQJwtToken(Action<QJwtToken>? onSuccess, Action? onFail);

    /// <summary>
    /// Returns the player's token for the publisher's services, and requests a new one if necessary. Returns null if that fails.
    /// </summary>
    Task<QJwtToken?> GetQJwtTokenAsync();

    /// <summary>Provides the player's token for the studio's services, and requests a new one if necessary.</summary>
    void GetVJwtToken(Action<VJwtToken>? onSuccess, Action? onFail);

    /// <summary>
    /// Returns the player's token for the studio's services, and requests a new one if necessary. Returns null if that fails.
    /// </summary>
    Task<VJwtToken?> GetVJwtTokenAsync();

    /// <summary>
    /// Returns the player's token for the publisher's services without sending a request, or null if there is no valid token.
    /// </summary>
    QJwtToken? GetCurrentQJwtToken();

    /// <summary>
    /// Returns the player's token for the studio's services without sending a request, or null if there is no valid token.
    /// </summary>
    VJwtToken? GetCurrentVJwtToken();

    /// <summary>Requests the products of all stores, or of one store.</summary>
    void GetIAPCatalog(Action<VIAPCatalog?>? onSuccess, Action<URApiError>? onError, string? storeKeyFilter, bool useMemoryCache);

    /// <summary>
    /// Requests the products of all stores, or of one store. If the request fails, the task throws a <see cref="URApiException"/>.
    /// </summary>
    Task<VIAPCatalog?> GetIAPCatalogAsync(string? storeKeyFilter, bool useMemoryCache);
}
