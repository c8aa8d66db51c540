using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;

namespace Vrelworks.Framework.Services.KVStore;

public interface IKVStoreApiAdapter
{
    void GetValueForNamespaceKeyPair(
        GetNamespaceKeyPairRequest request,
        RestConsts.InternalSuccessHandler<GetNamespaceKeyPairResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);
}

/// <summary>Fetches values of the key-value store directly from the backend, instead of from the CDN.</summary>
public class KVStoreApiAdapter : AbstractApiAdapter, IKVStoreApiAdapter
{
    public KVStoreApiAdapter(RestAdapterData adapterData)
        : base(adapterData) => httpAdapter = new NexoWebRequestHttpAdapter(new CoroutineController(), KVStoreServiceConsts.HttpTimeout);

    public void GetValueForNamespaceKeyPair(
        GetNamespaceKeyPairRequest request,
        RestConsts.InternalSuccessHandler<GetNamespaceKeyPairResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, KVStoreServiceConsts.ApiPath, successHandler, errorHandler, skipValidation);
}
