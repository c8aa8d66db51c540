using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The publisher's web services that need no session.</summary>
/// <remarks>
/// The location is cached until the next sign-in. If it is not cached, <see cref="GetLocation"/> times out after 3 seconds and
/// <see cref="GetLocationInsistent"/> after 20 seconds. Each method with callbacks calls exactly one of them, on the main thread. If a
/// request fails, its task throws a <see cref="URApiException"/>.
/// </remarks>
public interface IQApiService : IService
{
    void GetLocation(Action<QGetLocationResponse>? onSuccess, Action<URApiError>? onFail);

    Task<QGetLocationResponse> GetLocationAsync();

    void GetLocationInsistent(Action<QGetLocationResponse>? onSuccess, Action<URApiError>? onFail);

    Task<QGetLocationResponse> GetLocationInsistentAsync();
}
