using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using static Quenza.Qdk.Services.Identity.IdentityServiceUtils;

namespace Quenza.Qdk.Services.Identity;

/// <content>Operations that verify e-mail addresses and change an account's e-mail address.</content>
public partial class IdentityService
{
    public override Task<Result<VerificationMethod, IdentityServiceError>> RequestAuthCode(
        LoginCredentials? loginCredentials, string? locale, AuthContext? authContext) =>
        RequestAuthCodeInternal(loginCredentials, locale, authContext, ssoTokenValue: null, SessionType.Public);

    public override Task<Result<VerificationMethod, IdentityServiceError>> VerifyAccount(
        LoginCredentials? loginCredentials, string? locale, string? ssoTokenValue) =>
        RequestAuthCodeInternal(loginCredentials, locale, AuthContext.Verify, ssoTokenValue, SessionType.User);

    public override Task<Result<IdentityServiceError>> UpdateEmail(
        LoginCredentials? loginCredentials, InstallCredentials? installCredentials) => SendRequest(
            CheckPreconditions(
                ServicesPreconditions.HasUserAuth, (installCredentials, nameof(installCredentials)),
                (loginCredentials, nameof(loginCredentials))),
            WebMethod.Put, GetAppPath("user_account/email/update"), SessionType.User,
            () => RequestJson(loginCredentials, installCredentials: installCredentials));

    public override Task<Result<AccountUpdated, IdentityServiceError>> ConfirmUpdateEmail(
        LoginCredentials? loginCredentials,
        InstallCredentials? installCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) => SendRequest(
            CheckPreconditions(
                ServicesPreconditions.HasUserAuth, (installCredentials, nameof(installCredentials)),
                (loginCredentials, nameof(loginCredentials))),
            WebMethod.Post, GetAppPath("user_account/email/confirm_update"), SessionType.User,
            () => RequestJson(loginCredentials, installCredentials: installCredentials, customAttributes: customAttributes),
            RequireObject(AccountUpdated.Parse));

    public override Task<Result<InitEmailAuthResult, IdentityServiceError>> InitEmailAuth(
        string? email, string? locale, string? captchaToken, AuthContext? authContext, bool requireVerification) => SendRequest(
            CheckPreconditions(),
            WebMethod.Post, GetAppPath("email_auth/initialize"), SessionType.Public,
            () => RequestEmailAuthJson(email, authCode: null, locale, captchaToken, authContext, requireVerification),
            RequireObject(InitEmailAuthResult.Parse), logFormat: NewerLogFormat);

    public override Task<Result<VerifyEmailAuthResult, IdentityServiceError>> VerifyEmailAuth(
        string? email, string? authCode, string? locale) => SendRequest(
            CheckPreconditions(),
            WebMethod.Post, GetAppPath("email_auth/verify"), SessionType.Public,
            () => RequestEmailAuthJson(email, authCode, locale, captchaToken: null, authContext: null, requireVerification: false),
            RequireObject(VerifyEmailAuthResult.Parse), logFormat: NewerLogFormat);

    public override Task<Result<AccountInfo, IdentityServiceError>> AttributeEmail(long gameAccountId, string? email, string? locale) =>
        SendRequest(
            CheckPreconditions(ServicesPreconditions.HasUserAuth, (gameAccountId >= 0, "gameAccountId >= 0"), (email, nameof(email))),
            WebMethod.Post, GetAppPath("user_account/email/attribute"), SessionType.User,
            () => RequestAttributeEmailJson(gameAccountId, email, locale),
            RequireObject(AccountInfo.Parse), logFormat: NewerLogFormat);

    private Task<Result<VerificationMethod, IdentityServiceError>> RequestAuthCodeInternal(
        LoginCredentials? loginCredentials, string? locale, AuthContext? authContext, string? ssoTokenValue,
        SessionType sessionType) => SendRequest(
            CheckPreconditions((loginCredentials, nameof(loginCredentials))),
            WebMethod.Post, $"{_baseEndpointPath}/v3/app/{AppId}/auth_code/request", sessionType,
            () => RequestJson(loginCredentials, locale, authContext: authContext, ssoTokenValue: ssoTokenValue),
            ReadVerificationMethod);
}
