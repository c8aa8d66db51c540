/*
 * Defines the calls to the CRM backend as an interface and implements them on top of the inherited
 * Post method. Each implementation only adds its route from CRMServiceConsts.Api and forwards the
 * request, both handlers and skipValidation unchanged. Results therefore arrive through the
 * handlers, not as return values. BackendAdapterData supplies the settings that a caller can pass
 * to the constructor.
 */
using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>
/// Separates callers from the transport: another implementation can replace the HTTP one as long as
/// it reports its outcome through the given handlers.
/// </summary>
public interface ICRMServiceApiAdapter
{
    void RedeemCode(
        RedeemCodeRequest request,
        RestConsts.InternalSuccessHandler<RedeemCodeResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);

    void ClaimPromoCode(
        ClaimPromoCodeRequest request,
        RestConsts.InternalSuccessHandler<ClaimPromoCodeResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);

    void RedeemGift(
        RedeemGiftRequest request,
        RestConsts.InternalSuccessHandler<RedeemGiftResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);

    /// <summary>
    /// Shares its response type with RedeemGift, so a change to RedeemGiftResponse affects both
    /// operations.
    /// </summary>
    void ValidateRedeemGift(
        RedeemGiftValidationRequest request,
        RestConsts.InternalSuccessHandler<RedeemGiftResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);

    void GetUserAttributes(
        GetUserAttributesRequest request,
        RestConsts.InternalSuccessHandler<GetUserAttributesResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);
}

/// <summary>Sends requests to the studio's CRM backend.</summary>
public class VrelCRMServiceApiAdapter : AbstractApiAdapter, ICRMServiceApiAdapter
{
    /// <summary>
    /// The base constructor runs first, so this assignment decides which HTTP adapter the instance
    /// uses afterwards, with the 15-second limit from HttpTimeout.
    /// </summary>
    public VrelCRMServiceApiAdapter(RestAdapterData adapterData)
        : base(adapterData) => httpAdapter = new NexoWebRequestHttpAdapter(new CoroutineController(), CRMServiceConsts.Api.HttpTimeout);

    /// <summary>The connection settings for all clients of the CRM backend.</summary>
    internal static RestAdapterData BackendAdapterData => new(
        CRMServiceConsts.ServiceModuleName, CRMServiceConsts.SdkVersion, CRMServiceConsts.Api.SharedSecret, CRMServiceConsts.Api.Urls);

    /// <summary>
    /// Goes to "/redeem/code", while ClaimPromoCode goes to "/promo/claim". The two have separate
    /// request and response types and are not interchangeable.
    /// </summary>
    public void RedeemCode(
        RedeemCodeRequest request,
        RestConsts.InternalSuccessHandler<RedeemCodeResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, CRMServiceConsts.Api.RedeemCode, successHandler, errorHandler, skipValidation);

    public void ClaimPromoCode(
        ClaimPromoCodeRequest request,
        RestConsts.InternalSuccessHandler<ClaimPromoCodeResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, CRMServiceConsts.Api.ClaimPromoCode, successHandler, errorHandler, skipValidation);

    public void RedeemGift(
        RedeemGiftRequest request,
        RestConsts.InternalSuccessHandler<RedeemGiftResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, CRMServiceConsts.Api.RedeemGift, successHandler, errorHandler, skipValidation);

    /// <summary>
    /// Uses the route "/redeem/gift/status", a different endpoint from the one that lists the
    /// gifts. ICRMService relies on this kind of confirmation to stop the backend from returning
    /// the same gifts again.
    /// </summary>
    public void ValidateRedeemGift(
        RedeemGiftValidationRequest request,
        RestConsts.InternalSuccessHandler<RedeemGiftResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, CRMServiceConsts.Api.ValidateRedeemGift, successHandler, errorHandler, skipValidation);

    /// <summary>
    /// Sent through Post like the other operations, although it only reads data.
    /// </summary>
    public void GetUserAttributes(
        GetUserAttributesRequest request,
        RestConsts.InternalSuccessHandler<GetUserAttributesResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, CRMServiceConsts.Api.GetUserAttributes, successHandler, errorHandler, skipValidation);
}
