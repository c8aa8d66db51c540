using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using static Quenza.Qdk.Services.Identity.IdentityServiceUtils;

namespace Quenza.Qdk.Services.Identity;

/// <content>Operations that convert accounts from older systems, and back.</content>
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
        ServiceSession? session) => Ask(
            Check((loginCredentials, nameof(loginCredentials))),
            WebMethod.Post, InApp("migrate"), SessionType.User,
            () => RequestMigrateJson(
                loginCredentials, locale, externalLogins, partialFacebookMigrationEnabled, securityLoginCredentials, customAttributes),
            Needed(AccountCreated.Parse), session: session);

    public override Task<Result<Draft5Account, IdentityServiceError>> RollbackQISToDraft5(string? qisToken, string? password) => Ask(
        Check((qisToken, nameof(qisToken))),
        WebMethod.Post, InApp("rollback"), SessionType.User,
        () => RequestRollbackJson(qisToken, password),
        Needed(Draft5Account.Parse));

    public override Task<Result<AccountCreated, IdentityServiceError>> RecoverAndMigrate(
        LoginCredentials? loginCredentials,
        string? locale,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) => Ask(
            Check((loginCredentials, nameof(loginCredentials))),
            WebMethod.Post, InApp("recoverAndMigrate"), SessionType.User,
            () => RequestRecoverAndMigrateJson(loginCredentials, locale, securityLoginCredentials, customAttributes),
            Needed(AccountCreated.Parse));
}
