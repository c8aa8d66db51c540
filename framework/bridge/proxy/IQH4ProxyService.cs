using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// The studio's way to the publisher: a player's tokens, and what the shops sell. Of two callbacks exactly one is called, on the main thread.
/// </summary>
public interface IQH4ProxyService : IService
{
    /// <summary>The id under which the publisher knows the game.</summary>
    string? QuenzaAppId { get; }

    /// <summary>The publisher's token: the one that is there, or a new one.</summary>
    void GetQJwtToken(Action<QJwtToken>? onSuccess, Action? onFail);

    /// <summary>The publisher's token: the one that is there, or a new one; null when there is none to be had.</summary>
    Task<QJwtToken?> GetQJwtTokenAsync();

    /// <summary>The studio's token: the one that is there, or a new one.</summary>
    void GetVJwtToken(Action<VJwtToken>? onSuccess, Action? onFail);

    /// <summary>The studio's token: the one that is there, or a new one; null when there is none to be had.</summary>
    Task<VJwtToken?> GetVJwtTokenAsync();

    /// <summary>The publisher's token if it can be used; asks nobody.</summary>
    QJwtToken? GetCurrentQJwtToken();

    /// <summary>The studio's token if it can be used; asks nobody.</summary>
    VJwtToken? GetCurrentVJwtToken();

    /// <summary>What the shops sell, or one of them.</summary>
    void GetIAPCatalog(Action<VIAPCatalog?>? onSuccess, Action<URApiError>? onError, string? storeKeyFilter, bool useMemoryCache);

    /// <summary>What the shops sell, or one of them; fails with a <see cref="URApiException"/>.</summary>
    Task<VIAPCatalog?> GetIAPCatalogAsync(string? storeKeyFilter, bool useMemoryCache);
}
