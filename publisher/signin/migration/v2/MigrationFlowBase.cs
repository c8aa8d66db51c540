using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2;

/// <summary>Brings players here who are known by an older login, and back.</summary>
public abstract class MigrationFlowBase : IDisposable
{
    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public virtual Task<Result<AccountDetails, IdentityErrorInfo>> MigrateV2(
        LoginCredentials? loginCredentials, IReadOnlyList<LoginCredentials>? externalLogins, bool partialFacebookMigrationEnabled) =>
        Missing("MigrateV2 not implemented");

    /// <summary>As <see cref="MigrateV2"/>, in the name of another session than the one that is open.</summary>
    public virtual Task<Result<AccountDetails, IdentityErrorInfo>> MigrateWithSession(
        LoginCredentials? loginCredentials,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        ServiceSession? session) => Missing(Authentication.MigrationFlowBase.NoSessionHere);

    /// <summary>Turns an account back to the older kind.</summary>
    public abstract Task<Result<Draft5Account, IdentityErrorInfo>> RollbackQISToDraft5(string? qisToken, string? password);

    /// <summary>Finds the account of a login again and brings it here.</summary>
    public virtual Task<Result<AccountDetails, IdentityErrorInfo>> RecoverAndMigrateV2(LoginCredentials? loginCredentials) =>
        Missing("RecoverAndMigrateV2 not implemented");

    protected abstract void Dispose(bool disposing);

    private static Task<Result<AccountDetails, IdentityErrorInfo>> Missing(string message) =>
        Task.FromResult(Result<AccountDetails, IdentityErrorInfo>.Error(
            new IdentityErrorInfo(IdentityError.Unknown, IdentityErrorCategory.AccountMigration, message), message));
}
