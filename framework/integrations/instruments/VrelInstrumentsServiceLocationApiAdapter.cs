using System.Collections.ObjectModel;
using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;

namespace Vrelworks.Framework.Services.Instruments;

public interface IInstrumentsServiceLocationApiAdapter
{
    void GetPublicIp(
        RestConsts.InternalSuccessHandler<GetPublicIpResponse> successHandler, RestConsts.InternalErrorHandler errorHandler, bool skipValidation);

    void GetPublicIpAndLocation(
        RestConsts.InternalSuccessHandler<GetPublicIpAndLocationResponse> successHandler, RestConsts.InternalErrorHandler errorHandler, bool skipValidation);
}

public class VrelInstrumentsServiceLocationApiAdapter : AbstractApiAdapter, IInstrumentsServiceLocationApiAdapter
{
    public VrelInstrumentsServiceLocationApiAdapter(RestAdapterData adapterData)
        : base(adapterData) => httpAdapter = new NexoWebRequestHttpAdapter(new CoroutineController(), InstrumentsServiceConsts.HttpTimeout);

    public void GetPublicIp(
        RestConsts.InternalSuccessHandler<GetPublicIpResponse> successHandler, RestConsts.InternalErrorHandler errorHandler, bool skipValidation) =>
        Get(InstrumentsServiceConsts.LocationApi.PathIp, ReadOnlyDictionary<string, string>.Empty, successHandler, errorHandler, skipValidation);

    public void GetPublicIpAndLocation(
        RestConsts.InternalSuccessHandler<GetPublicIpAndLocationResponse> successHandler, RestConsts.InternalErrorHandler errorHandler, bool skipValidation) =>
        Get(InstrumentsServiceConsts.LocationApi.PathIpAndLocation, ReadOnlyDictionary<string, string>.Empty, successHandler, errorHandler, skipValidation);
}
