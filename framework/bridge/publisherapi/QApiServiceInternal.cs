using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Speaks to the publisher's web services.</summary>
internal sealed class QApiServiceInternal : URApiInternalAbstract
{
    public void GetLocation(Action<QGetLocationResponse>? onSuccess, Action<URApiError>? onFail, float timeout) =>
        Get<QGetLocationRequest, QGetLocationResponse>(onSuccess, onFail, URRequestOptionsFlags.CacheInMemory, timeout: timeout);

    public Task<QGetLocationResponse> GetLocationAsync(float timeout) =>
        GetAsync<QGetLocationRequest, QGetLocationResponse>(URRequestOptionsFlags.CacheInMemory, timeout: timeout);

    public void PostQidsMap(QidsMapRequestData requestData, Action<QPostQidsMapResponse>? onSuccess, Action<URApiError>? onFail) =>
        Post<QPostQidsMapRequest, QPostQidsMapResponse, QidsMapRequestData>(requestData, onSuccess, onFail);
}
