using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2;

/// <summary>Migrates accounts from the previous account system to the identity service, and back.</summary>
public abstract class MigrationFlowBase : IDisposable
{
    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public virtual Task<Result<AccountDetails, IdentityErrorInfo>> MigrateV2(
        LoginCredentials? loginCredentials, IReadOnlyList<LoginCredentials>? externalLogins, bool partialFacebookMigrationEnabled) =>
        CreateNotImplementedError("MigrateV2 not implemented");

    /// <summary>Migrates like <see cref="MigrateV2"/>, but authorises the request with a session other than the current one.</summary>
    public virtual Task<Result<AccountDetails, IdentityErrorInfo>> MigrateWithSession(
        LoginCredentials? loginCredentials,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        ServiceSession? session) => CreateNotImplementedError(Authentication.MigrationFlowBase.SessionNotSupportedMessage);

    /// <summary>Converts an account back to the previous account system (Draft 5).</summary>
    public abstract Task<Result<Draft5Account, IdentityErrorInfo>> RollbackQISToDraft5(string? qisToken, string? password);

    /// <summary>Recovers the account that owns a login, and migrates it to the identity service.</summary>
    public virtual Task<Result<AccountDetails, IdentityErrorInfo>> RecoverAndMigrateV2(LoginCredentials? loginCredentials) =>
        CreateNotImplementedError("RecoverAndMigrateV2 not implemented");

    protected abstract void Dispose(bool disposing);

    private static Task<Result<AccountDetails, IdentityErrorInfo>> CreateNotImplementedError(string message) =>
        Task.FromResult(Result<AccountDetails, IdentityErrorInfo>.Error(
            new IdentityErrorInfo(IdentityError.Unknown, IdentityErrorCategory.AccountMigration, message), message));
}
