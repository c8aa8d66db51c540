using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using static Quenza.Qdk.Services.Identity.IdentityServiceUtils;

namespace Quenza.Qdk.Services.Identity;

/// <content>Operations for accounts, their logins and their tokens.</content>
public partial class IdentityService
{
    public override Task<Result<AccountCreated, IdentityServiceError>> Create(
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        IReadOnlyDictionary<AdvertisementIdentitifer, string>? advertisementIdentifiers,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) => Ask(
            Check(),
            WebMethod.Post, InApp("account/create"), SessionType.Public,
            () => RequestJson(
                loginCredentials, locale, marketingOptIn, advertisementIdentifiers, installCredentials: null,
                securityLoginCredentials, customAttributes: customAttributes),
            Needed(AccountCreated.Parse), isLetGo: true);

    public override Task<Result<AccountCreated, IdentityServiceError>> PreauthAccountCreate(string? locale) => Ask(
        Check(),
        WebMethod.Post, InApp("preAuthAccount/create"), SessionType.Public,
        () => RequestJson(locale: locale),
        Needed(AccountCreated.Parse), isLetGo: true);

    public override Task<Result<AccountCreated, IdentityServiceError>> Recover(
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        IReadOnlyDictionary<AdvertisementIdentitifer, string>? advertisementIdentifiers,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) => Ask(
            Check((loginCredentials, nameof(loginCredentials))),
            WebMethod.Post, InApp("account/recover"), SessionType.Public,
            () => RequestJson(
                loginCredentials, locale, marketingOptIn, advertisementIdentifiers, installCredentials: null,
                securityLoginCredentials, customAttributes: customAttributes),
            Needed(AccountCreated.Parse));

    public override Task<Result<AccountUpdated, IdentityServiceError>> Attach(
        InstallCredentials? installCredentials,
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) => Ask(
            Check(
                ServicesPreconditions.HasUserAuth, (installCredentials, nameof(installCredentials)), (loginCredentials, nameof(loginCredentials))),
            WebMethod.Put, InApp("account/attach"), SessionType.User,
            () => RequestJson(
                loginCredentials, locale, marketingOptIn, advertisementIdentifiers: null, installCredentials,
                securityLoginCredentials, customAttributes: customAttributes),
            Needed(AccountUpdated.Parse));

    public override Task<Result<AccountUpdated, IdentityServiceError>> RefreshToken(
        InstallCredentials? credentials,
        string? tokenValue,
        SecurityLoginCredentials? securityLoginCredentials,
        string? ssoTokenValue,
        IReadOnlyDictionary<string, string>? customAttributes) => Ask(
            Check((credentials, nameof(credentials)), (tokenValue, nameof(tokenValue))),
            WebMethod.Post, InApp("token/refresh/v2"), SessionType.Public,
            () => RequestJson(credentials, tokenValue, securityLoginCredentials, ssoTokenValue, customAttributes),
            Needed(AccountUpdated.Parse));

    public override Task<Result<AccountImpersonated, IdentityServiceError>> Impersonate(Pid playerId) => Ask(
        Check(),
        WebMethod.Post, $"{_baseEndpointPath}/v1/token/impersonate", SessionType.User,
        () => RequestImpersonateJson(AppId, playerId),
        Needed(AccountImpersonated.Parse));

    public override Task<Result<AccountInfo, IdentityServiceError>> Info(
        LoginCredentials? loginCredentials, IReadOnlyDictionary<string, string>? customAttributes) => Ask(
            Check((loginCredentials, nameof(loginCredentials))),
            WebMethod.Put, InApp("account/info"), SessionType.Public,
            () => RequestJson(loginCredentials, customAttributes: customAttributes),
            Needed(AccountInfo.Parse));

    public override Task<Result<bool, IdentityServiceError>> UserAccountExists(LoginCredentials? loginCredentials) => Ask(
        Check((loginCredentials, nameof(loginCredentials))),
        WebMethod.Put, InApp("user_account/exists"), SessionType.Public,
        () => RequestJson(loginCredentials),
        ReadUserAccountExists);

    public override Task<Result<bool, IdentityServiceError>> GameAccountExists(LoginCredentials? loginCredentials) => Ask(
        Check((loginCredentials, nameof(loginCredentials))),
        WebMethod.Put, InApp("account/game_account/exists"), SessionType.Public,
        () => RequestJson(loginCredentials),
        ReadGameAccountExists);

    public override Task<Result<IReadOnlyDictionary<LoginCredentials, GameAccount?>, IdentityServiceError>> GameAccountsFromLoginCredentials(
        IReadOnlySet<LoginCredentials>? loginCredentials)
    {
        IReadOnlyList<LoginCredentials> logins = [.. loginCredentials ?? new HashSet<LoginCredentials>()];
        return Ask(
            Check(
                ServicesPreconditions.HasUserOrInternalAuth,
                (loginCredentials, nameof(loginCredentials)),
                (logins.Count > 0, "loginCredentials.Count > 0")),
            WebMethod.Post, InApp("accounts"), SessionType.User,
            () => RequestGameAccountsJson(logins),
            reader => ReadGameAccounts(reader, logins));
    }

    public override Task<Result<AccountCreated, IdentityServiceError>> RecoverWithCredentials(
        InstallCredentials? installCredentials, IReadOnlyDictionary<string, string>? customAttributes) => Ask(
            Check(),
            WebMethod.Post, InApp("account/recover_with_credentials"), SessionType.Public,
            () => RequestJson(installCredentials: installCredentials, customAttributes: customAttributes),
            Needed(AccountCreated.Parse));

    public override Task<Result<AccountUpdated, IdentityServiceError>> DetachLogin(
        long gameAccountId, AuthenticationMethod authMethod, InstallCredentials? installCredentials, string? locale) => Ask(
            Check((gameAccountId >= 0, "gameAccountId >= 0"), (installCredentials, nameof(installCredentials))),
            WebMethod.Post, InApp($"account/{StringUtil.ToStringInvariant(gameAccountId)}/detachLogin"), SessionType.User,
            () => RequestDetachLoginJson(authMethod, installCredentials, locale),
            Needed(AccountUpdated.Parse), record: LaterRecord);

    public override Task<Result<AccountUpdated, IdentityServiceError>> Invalidate(InstallCredentials? installCredentials, string? locale) => Ask(
        Check(ServicesPreconditions.HasUserAuth, (installCredentials, nameof(installCredentials))),
        WebMethod.Post, InApp("account/invalidate"), SessionType.User,
        () => RequestInvalidateJson(installCredentials, locale),
        Needed(AccountUpdated.Parse), record: LaterRecord);
}
