using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Network;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;

namespace Vrelworks.Framework.Services.KVStore;

public interface IKVStoreCdnAdapter
{
    void GetValueForNamespaceKeyPairFromCdn(
        GetNamespaceKeyPairRequest request,
        RestConsts.InternalSuccessHandler<GetNamespaceKeyPairResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);
}

/// <summary>Fetches values from the CDN. The signature is part of the URL, so that the CDN can cache the responses.</summary>
public class KVStoreCdnAdapter : AbstractApiAdapter, IKVStoreCdnAdapter
{
    public KVStoreCdnAdapter(RestAdapterData adapterData)
        : base(adapterData) => httpAdapter = new NexoWebRequestHttpAdapter(new CoroutineController(), KVStoreServiceConsts.HttpTimeout);

    public void GetValueForNamespaceKeyPairFromCdn(
        GetNamespaceKeyPairRequest request,
        RestConsts.InternalSuccessHandler<GetNamespaceKeyPairResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation)
    {
        request.header = RestUtils.CreateHeaderHash(
            adapterData.SharedSecretKey, request.userId, request.contextNamespace, request.key, request.variantKey);
        var path = $"/get/{request.contextNamespace.ToPathValue()}/{request.key.ToPathValue()}/{request.variantKey.ToPathValue()}";
        var parameters = new OrderedDictionary<string, string>
        {
            ["h"] = request.header!,
            ["u"] = request.userId!,
            ["av"] = request.appVersion!,
            ["sv"] = KVStoreServiceConsts.SdkVersion,
        };
        Get(path, parameters, successHandler, errorHandler, skipValidation);
    }
}
