using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// The publisher's web services that need no session. The place of the player is asked for once in a run; until then the first form gives up
/// after three seconds, the insistent one after twenty. Of two callbacks exactly one is called, on the main thread; tasks fail with a
/// <see cref="URApiException"/>.
/// </summary>
public interface IQApiService : IService
{
    void GetLocation(Action<QGetLocationResponse>? onSuccess, Action<URApiError>? onFail);

    Task<QGetLocationResponse> GetLocationAsync();

    void GetLocationInsistent(Action<QGetLocationResponse>? onSuccess, Action<URApiError>? onFail);

    Task<QGetLocationResponse> GetLocationInsistentAsync();
}
