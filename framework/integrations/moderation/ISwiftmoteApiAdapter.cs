using Vrelworks.Framework.Core.Network.Rest;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Sends requests to the moderation backend. When a request ends, its success handler or its error handler is called.</summary>
public interface ISwiftmoteApiAdapter
{
    void SubmitUserReport(
        ReportUserRequest request,
        RestConsts.InternalSuccessHandler<ReportUserResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);

    void GetUserState(
        UserStateRequest request,
        RestConsts.InternalSuccessHandler<UserStateResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);

    void SetUserInformed(
        UserInformedRequest request,
        RestConsts.InternalSuccessHandler<UserInformedResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);

    void SubmitGroupReport(
        ReportGroupRequest request,
        RestConsts.InternalSuccessHandler<ReportGroupResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);

    void GetGroupState(
        GroupStateRequest request,
        RestConsts.InternalSuccessHandler<GroupStateResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);

    void SetGroupInformed(
        GroupInformedRequest request,
        RestConsts.InternalSuccessHandler<GroupInformedResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);

    void SubmitMessageReport(
        ReportMessageRequest request,
        RestConsts.InternalSuccessHandler<ReportMessageResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);

    void GetReportCategories(
        ReportCategoriesRequest request,
        RestConsts.InternalSuccessHandler<ReportCategoriesResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation);
}
