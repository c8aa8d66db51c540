using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Migrates accounts from the previous account system to the identity service, and back. Part of the legacy API.</summary>
public abstract class MigrationFlowBase : IDisposable
{
    internal const string SessionNotSupportedMessage =
        "MigrateWithSession, defined in the base class for backwards compatibility, is not truly implemented in the base class";

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public virtual Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> MigrateV2(
        LoginCredentials? loginCredentials, IReadOnlyList<LoginCredentials>? externalLogins, bool partialFacebookMigrationEnabled) =>
        CreateNotImplementedError("MigrateV2 not implemented");

    /// <summary>Migrates like <see cref="MigrateV2"/>, but authorises the request with a session other than the current one.</summary>
    public virtual Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> MigrateWithSession(
        LoginCredentials? loginCredentials,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        ServiceSession? session) => CreateNotImplementedError(SessionNotSupportedMessage);

    /// <summary>Converts an account back to the previous account system (Draft 5).</summary>
    public abstract Task<Result<Draft5Account, LoginErrorInfo>> RollbackQISToDraft5(string? qisToken, string? password);

    /// <summary>Recovers the account that owns a login, and migrates it to the identity service.</summary>
    public virtual Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> RecoverAndMigrateV2(
        LoginCredentials? loginCredentials) =>
        CreateNotImplementedError("RecoverAndMigrateV2 not implemented");

    protected abstract void Dispose(bool disposing);

    private static Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> CreateNotImplementedError(string message) =>
        Task.FromResult(
            Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>.Error(new LoginErrorInfo(LoginError.Unknown), message));
}
