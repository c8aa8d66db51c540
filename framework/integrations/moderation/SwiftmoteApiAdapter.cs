using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Sends requests to the moderation backend.</summary>
public class SwiftmoteApiAdapter : AbstractApiAdapter, ISwiftmoteApiAdapter
{
    /// <param name="timeout">The request timeout, in seconds.</param>
    public SwiftmoteApiAdapter(RestAdapterData adapterData, float timeout)
        : base(adapterData) => httpAdapter = new NexoWebRequestHttpAdapter(new CoroutineController(), timeout);

    public void SubmitUserReport(
        ReportUserRequest request,
        RestConsts.InternalSuccessHandler<ReportUserResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, "/user/report", successHandler, errorHandler, skipValidation);

    public void GetUserState(
        UserStateRequest request,
        RestConsts.InternalSuccessHandler<UserStateResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, "/user/get-state", successHandler, errorHandler, skipValidation);

    public void SetUserInformed(
        UserInformedRequest request,
        RestConsts.InternalSuccessHandler<UserInformedResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, "/user/informed", successHandler, errorHandler, skipValidation);

    public void SubmitGroupReport(
        ReportGroupRequest request,
        RestConsts.InternalSuccessHandler<ReportGroupResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, "/group/report", successHandler, errorHandler, skipValidation);

    public void GetGroupState(
        GroupStateRequest request,
        RestConsts.InternalSuccessHandler<GroupStateResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, "/group/get-state", successHandler, errorHandler, skipValidation);

    public void SetGroupInformed(
        GroupInformedRequest request,
        RestConsts.InternalSuccessHandler<GroupInformedResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, "/group/informed", successHandler, errorHandler, skipValidation);

    public void SubmitMessageReport(
        ReportMessageRequest request,
        RestConsts.InternalSuccessHandler<ReportMessageResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, "/message/report", successHandler, errorHandler, skipValidation);

    public void GetReportCategories(
        ReportCategoriesRequest request,
        RestConsts.InternalSuccessHandler<ReportCategoriesResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation) => Post(request, "/categories/get", successHandler, errorHandler, skipValidation);
}
