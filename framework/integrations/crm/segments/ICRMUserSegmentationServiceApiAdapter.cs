using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;

namespace Vrelworks.Framework.Services.CRM;

public interface ICRMUserSegmentationServiceApiAdapter
{
    void FetchUserSegments(
        FetchUserSegmentsRequest request,
        RestConsts.InternalSuccessHandler<FetchUserSegmentsResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);
}

public class VrelCRMUserSegmentationServiceApiAdapter : AbstractApiAdapter, ICRMUserSegmentationServiceApiAdapter
{
    public VrelCRMUserSegmentationServiceApiAdapter(RestAdapterData adapterData)
        : base(adapterData) => httpAdapter = new NexoWebRequestHttpAdapter(new CoroutineController(), CRMServiceConsts.Api.HttpTimeout);

    public void FetchUserSegments(
        FetchUserSegmentsRequest request,
        RestConsts.InternalSuccessHandler<FetchUserSegmentsResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, CRMServiceConsts.Api.FetchUserSegments, successHandler, errorHandler, skipValidation);
}
