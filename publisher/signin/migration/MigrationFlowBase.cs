using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Brings players here who are known by an older login, and back, with the older error types.</summary>
public abstract class MigrationFlowBase : IDisposable
{
    internal const string NoSessionHere =
        "MigrateWithSession, defined in the base class for backwards compatibility, is not truly implemented in the base class";

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public virtual Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> MigrateV2(
        LoginCredentials? loginCredentials, IReadOnlyList<LoginCredentials>? externalLogins, bool partialFacebookMigrationEnabled) =>
        Missing("MigrateV2 not implemented");

    /// <summary>As <see cref="MigrateV2"/>, in the name of another session than the one that is open.</summary>
    public virtual Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> MigrateWithSession(
        LoginCredentials? loginCredentials,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        ServiceSession? session) => Missing(NoSessionHere);

    /// <summary>Turns an account back to the older kind.</summary>
    public abstract Task<Result<Draft5Account, LoginErrorInfo>> RollbackQISToDraft5(string? qisToken, string? password);

    /// <summary>Finds the account of a login again and brings it here.</summary>
    public virtual Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> RecoverAndMigrateV2(LoginCredentials? loginCredentials) =>
        Missing("RecoverAndMigrateV2 not implemented");

    protected abstract void Dispose(bool disposing);

    private static Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> Missing(string message) => Task.FromResult(
        Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>.Error(new LoginErrorInfo(LoginError.Unknown), message));
}
