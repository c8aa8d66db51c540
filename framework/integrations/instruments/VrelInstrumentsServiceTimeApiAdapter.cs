using System.Collections.ObjectModel;
using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;

namespace Vrelworks.Framework.Services.Instruments;

public interface IInstrumentsServiceTimeApiAdapter
{
    void GetServerTimestamp(
        RestConsts.InternalSuccessHandler<GetServerTimestampResponse> successHandler, RestConsts.InternalErrorHandler errorHandler, bool skipValidation);
}

public class VrelInstrumentsServiceTimeApiAdapter : AbstractApiAdapter, IInstrumentsServiceTimeApiAdapter
{
    public VrelInstrumentsServiceTimeApiAdapter(RestAdapterData adapterData)
        : base(adapterData) => httpAdapter = new NexoWebRequestHttpAdapter(new CoroutineController(), InstrumentsServiceConsts.HttpTimeout);

    public void GetServerTimestamp(
        RestConsts.InternalSuccessHandler<GetServerTimestampResponse> successHandler, RestConsts.InternalErrorHandler errorHandler, bool skipValidation) =>
        Get(InstrumentsServiceConsts.TimeApi.Path, ReadOnlyDictionary<string, string>.Empty, successHandler, errorHandler, skipValidation);
}
