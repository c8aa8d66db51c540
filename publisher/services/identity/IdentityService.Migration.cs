using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using static Quenza.Qdk.Services.Identity.IdentityServiceUtils;

namespace Quenza.Qdk.Services.Identity;

/// <content>Operations that convert accounts from older systems and back again.</content>
public partial class IdentityService
{
    public override Task<Result<AccountCreated, IdentityServiceError>> Migrate(
        LoginCredentials? loginCredentials,
        string? locale,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) =>
        MigrateWithSession(
            loginCredentials,
            locale,
            externalLogins,
            partialFacebookMigrationEnabled,
            securityLoginCredentials,
            customAttributes,
            session: null);

    public override Task<Result<AccountCreated, IdentityServiceError>> MigrateWithSession(
        LoginCredentials? loginCredentials,
        string? locale,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes,
        ServiceSession? session) => SendRequest(
            CheckPreconditions((loginCredentials, nameof(loginCredentials))),
            WebMethod.Post, GetAppPath("migrate"), SessionType.User,
            () => RequestMigrateJson(
                loginCredentials, locale, externalLogins, partialFacebookMigrationEnabled, securityLoginCredentials, customAttributes),
            RequireObject(AccountCreated.Parse), session: session);

    public override Task<Result<Draft5Account, IdentityServiceError>> RollbackQISToDraft5(string? qisToken, string? password) =>
        SendRequest(
            CheckPreconditions((qisToken, nameof(qisToken))),
            WebMethod.Post, GetAppPath("rollback"), SessionType.User,
            () => RequestRollbackJson(qisToken, password),
            RequireObject(Draft5Account.Parse));

    public override Task<Result<AccountCreated, IdentityServiceError>> RecoverAndMigrate(
        LoginCredentials? loginCredentials,
        string? locale,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) => SendRequest(
            CheckPreconditions((loginCredentials, nameof(loginCredentials))),
            WebMethod.Post, GetAppPath("recoverAndMigrate"), SessionType.User,
            () => RequestRecoverAndMigrateJson(loginCredentials, locale, securityLoginCredentials, customAttributes),
            RequireObject(AccountCreated.Parse));
}
