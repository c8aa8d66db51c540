using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using static Quenza.Qdk.Services.Identity.IdentityServiceUtils;

namespace Quenza.Qdk.Services.Identity;

/// <content>Operations on accounts, their logins and their tokens.</content>
public partial class IdentityService
{
    public override Task<Result<AccountCreated, IdentityServiceError>> Create(
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        IReadOnlyDictionary<AdvertisementIdentitifer, string>? advertisementIdentifiers,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) => SendRequest(
            CheckPreconditions(),
            WebMethod.Post, GetAppPath("account/create"), SessionType.Public,
            () => RequestJson(
                loginCredentials, locale, marketingOptIn, advertisementIdentifiers, installCredentials: null,
                securityLoginCredentials, customAttributes: customAttributes),
            RequireObject(AccountCreated.Parse), disposesRequest: true);

    public override Task<Result<AccountCreated, IdentityServiceError>> PreauthAccountCreate(string? locale) => SendRequest(
        CheckPreconditions(),
        WebMethod.Post, GetAppPath("preAuthAccount/create"), SessionType.Public,
        () => RequestJson(locale: locale),
        RequireObject(AccountCreated.Parse), disposesRequest: true);

    public override Task<Result<AccountCreated, IdentityServiceError>> Recover(
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        IReadOnlyDictionary<AdvertisementIdentitifer, string>? advertisementIdentifiers,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) => SendRequest(
            CheckPreconditions((loginCredentials, nameof(loginCredentials))),
            WebMethod.Post, GetAppPath("account/recover"), SessionType.Public,
            () => RequestJson(
                loginCredentials, locale, marketingOptIn, advertisementIdentifiers, installCredentials: null,
                securityLoginCredentials, customAttributes: customAttributes),
            RequireObject(AccountCreated.Parse));

    public override Task<Result<AccountUpdated, IdentityServiceError>> Attach(
        InstallCredentials? installCredentials,
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) => SendRequest(
            CheckPreconditions(
                ServicesPreconditions.HasUserAuth, (installCredentials, nameof(installCredentials)),
                (loginCredentials, nameof(loginCredentials))),
            WebMethod.Put, GetAppPath("account/attach"), SessionType.User,
            () => RequestJson(
                loginCredentials, locale, marketingOptIn, advertisementIdentifiers: null, installCredentials,
                securityLoginCredentials, customAttributes: customAttributes),
            RequireObject(AccountUpdated.Parse));

    public override Task<Result<AccountUpdated, IdentityServiceError>> RefreshToken(
        InstallCredentials? credentials,
        string? tokenValue,
        SecurityLoginCredentials? securityLoginCredentials,
        string? ssoTokenValue,
        IReadOnlyDictionary<string, string>? customAttributes) => SendRequest(
            CheckPreconditions((credentials, nameof(credentials)), (tokenValue, nameof(tokenValue))),
            WebMethod.Post, GetAppPath("token/refresh/v2"), SessionType.Public,
            () => RequestJson(credentials, tokenValue, securityLoginCredentials, ssoTokenValue, customAttributes),
            RequireObject(AccountUpdated.Parse));

    public override Task<Result<AccountImpersonated, IdentityServiceError>> Impersonate(Pid playerId) => SendRequest(
        CheckPreconditions(),
        WebMethod.Post, $"{_baseEndpointPath}/v1/token/impersonate", SessionType.User,
        () => RequestImpersonateJson(AppId, playerId),
        RequireObject(AccountImpersonated.Parse));

    public override Task<Result<AccountInfo, IdentityServiceError>> Info(
        LoginCredentials? loginCredentials, IReadOnlyDictionary<string, string>? customAttributes) => SendRequest(
            CheckPreconditions((loginCredentials, nameof(loginCredentials))),
            WebMethod.Put, GetAppPath("account/info"), SessionType.Public,
            () => RequestJson(loginCredentials, customAttributes: customAttributes),
            RequireObject(AccountInfo.Parse));

    public override Task<Result<bool, IdentityServiceError>> UserAccountExists(LoginCredentials? loginCredentials) => SendRequest(
        CheckPreconditions((loginCredentials, nameof(loginCredentials))),
        WebMethod.Put, GetAppPath("user_account/exists"), SessionType.Public,
        () => RequestJson(loginCredentials),
        ReadUserAccountExists);

    public override Task<Result<bool, IdentityServiceError>> GameAccountExists(LoginCredentials? loginCredentials) => SendRequest(
        CheckPreconditions((loginCredentials, nameof(loginCredentials))),
        WebMethod.Put, GetAppPath("account/game_account/exists"), SessionType.Public,
        () => RequestJson(loginCredentials),
        ReadGameAccountExists);

    public override Task<Result<IReadOnlyDictionary<LoginCredentials, GameAccount?>, IdentityServiceError>> GameAccountsFromLoginCredentials(
        IReadOnlySet<LoginCredentials>? loginCredentials)
    {
        IReadOnlyList<LoginCredentials> logins = [.. loginCredentials ?? new HashSet<LoginCredentials>()];
        return SendRequest(
            CheckPreconditions(
                ServicesPreconditions.HasUserOrInternalAuth,
                (loginCredentials, nameof(loginCredentials)),
                (logins.Count > 0, "loginCredentials.Count > 0")),
            WebMethod.Post, GetAppPath("accounts"), SessionType.User,
            () => RequestGameAccountsJson(logins),
            reader => ReadGameAccounts(reader, logins));
    }

    public override Task<Result<AccountCreated, IdentityServiceError>> RecoverWithCredentials(
        InstallCredentials? installCredentials, IReadOnlyDictionary<string, string>? customAttributes) => SendRequest(
            CheckPreconditions(),
            WebMethod.Post, GetAppPath("account/recover_with_credentials"), SessionType.Public,
            () => RequestJson(installCredentials: installCredentials, customAttributes: customAttributes),
            RequireObject(AccountCreated.Parse));

    public override Task<Result<AccountUpdated, IdentityServiceError>> DetachLogin(
        long gameAccountId, AuthenticationMethod authMethod, InstallCredentials? installCredentials, string? locale) => SendRequest(
            CheckPreconditions((gameAccountId >= 0, "gameAccountId >= 0"), (installCredentials, nameof(installCredentials))),
            WebMethod.Post, GetAppPath($"account/{StringUtil.ToStringInvariant(gameAccountId)}/detachLogin"), SessionType.User,
            () => RequestDetachLoginJson(authMethod, installCredentials, locale),
            RequireObject(AccountUpdated.Parse), logFormat: NewerLogFormat);

    public override Task<Result<AccountUpdated, IdentityServiceError>> Invalidate(
        InstallCredentials? installCredentials, string? locale) => SendRequest(
            CheckPreconditions(ServicesPreconditions.HasUserAuth, (installCredentials, nameof(installCredentials))),
            WebMethod.Post, GetAppPath("account/invalidate"), SessionType.User,
            () => RequestInvalidateJson(installCredentials, locale),
            RequireObject(AccountUpdated.Parse), logFormat: NewerLogFormat);
}
