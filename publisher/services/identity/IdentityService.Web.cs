using Quenza.Core.Net;
using Quenza.Core.Util;
using static Quenza.Qdk.Services.Identity.IdentityServiceUtils;

namespace Quenza.Qdk.Services.Identity;

/// <content>Operations for signing in on a web page or with another device.</content>
public partial class IdentityService
{
    public override Task<Result<WebAuthDetails, IdentityServiceError>> WebAuthInitialize(
        string? preAuthTokenValue,
        string? qisTokenValue,
        LoginCredentials? platformLogin,
        LoginCredentials? sessionCredentials,
        string? ssoTokenValue,
        string? locale) => SendRequest(
            CheckPreconditions(),
            WebMethod.Post, GetAppPath("web_auth/initialize"), SessionType.User,
            () => RequestWebAuthJson(preAuthTokenValue, qisTokenValue, platformLogin, sessionCredentials, ssoTokenValue, locale),
            RequireObject(WebAuthDetails.Parse));

    public override Task<Result<WebAuthDetails, IdentityServiceError>> WebAccountManageInitialize(
        string? preAuthTokenValue, string? qisTokenValue, string? locale) => SendRequest(
            CheckPreconditions(),
            WebMethod.Post, GetAppPath("web_auth/account_management/initialize"), SessionType.User,
            () => RequestWebAuthJson(
                preAuthTokenValue, qisTokenValue, platformLogin: null, sessionCredentials: null, ssoTokenValue: null, locale),
            RequireObject(WebAuthDetails.Parse));

    public override Task<Result<AccountCreated, IdentityServiceError>> WebAuthComplete(LoginCredentials? sessionCredentials) => SendRequest(
        CheckPreconditions(),
        WebMethod.Post, GetAppPath("web_auth/complete"), SessionType.Public,
        () => RequestJson(sessionCredentials),
        RequireObject(AccountCreated.Parse));

    public override Task<Result<LinkingCodeDetails, IdentityServiceError>> RequestLinkingCode() => SendRequest(
        CheckPreconditions(),
        WebMethod.Post, GetAppPath("account_linking/initialize"), SessionType.User,
        () => RequestJson(),
        RequireObject(LinkingCodeDetails.Parse));

    public override Task<Result<AccountUpdated, IdentityServiceError>> LinkingCodeComplete(LoginCredentials? sessionCredentials) =>
        SendRequest(
            CheckPreconditions(),
            WebMethod.Post, GetAppPath("account_linking/complete"), SessionType.User,
            () => RequestJson(sessionCredentials),
            RequireObject(AccountUpdated.Parse));

    public override Task<Result<IdentityServiceError>> LinkingCodeCancel(LoginCredentials? sessionCredentials) => SendRequest(
        CheckPreconditions(),
        WebMethod.Post, GetAppPath("account_linking/cancel"), SessionType.User,
        () => RequestJson(sessionCredentials));
}
