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
        string? locale) => Ask(
            Check(),
            WebMethod.Post, InApp("web_auth/initialize"), SessionType.User,
            () => RequestWebAuthJson(preAuthTokenValue, qisTokenValue, platformLogin, sessionCredentials, ssoTokenValue, locale),
            Needed(WebAuthDetails.Parse));

    public override Task<Result<WebAuthDetails, IdentityServiceError>> WebAccountManageInitialize(
        string? preAuthTokenValue, string? qisTokenValue, string? locale) => Ask(
            Check(),
            WebMethod.Post, InApp("web_auth/account_management/initialize"), SessionType.User,
            () => RequestWebAuthJson(
                preAuthTokenValue, qisTokenValue, platformLogin: null, sessionCredentials: null, ssoTokenValue: null, locale),
            Needed(WebAuthDetails.Parse));

    public override Task<Result<AccountCreated, IdentityServiceError>> WebAuthComplete(LoginCredentials? sessionCredentials) => Ask(
        Check(),
        WebMethod.Post, InApp("web_auth/complete"), SessionType.Public,
        () => RequestJson(sessionCredentials),
        Needed(AccountCreated.Parse));

    public override Task<Result<LinkingCodeDetails, IdentityServiceError>> RequestLinkingCode() => Ask(
        Check(),
        WebMethod.Post, InApp("account_linking/initialize"), SessionType.User,
        () => RequestJson(),
        Needed(LinkingCodeDetails.Parse));

    public override Task<Result<AccountUpdated, IdentityServiceError>> LinkingCodeComplete(LoginCredentials? sessionCredentials) => Ask(
        Check(),
        WebMethod.Post, InApp("account_linking/complete"), SessionType.User,
        () => RequestJson(sessionCredentials),
        Needed(AccountUpdated.Parse));

    public override Task<Result<IdentityServiceError>> LinkingCodeCancel(LoginCredentials? sessionCredentials) => Ask(
        Check(),
        WebMethod.Post, InApp("account_linking/cancel"), SessionType.User,
        () => RequestJson(sessionCredentials));
}
