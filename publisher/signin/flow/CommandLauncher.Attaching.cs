using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <content>Runs the commands that add logins to an account or remove them.</content>
public sealed partial class CommandLauncher
{
    public Task<Result<AccountDetails, IdentityErrorInfo>> Attach(AuthenticationMethod authMethod, AuthContext authContext) =>
        new AttachCommand(authMethod, authContext).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> AttachByCredentials(
        LoginCredentials loginCredentials, SecurityLoginCredentials? securityLoginCredentials) =>
        new AttachByCredentialsCommand(loginCredentials, securityLoginCredentials).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> AttachEmail(LoginCredentials? loginCredentials, AuthContext authContext) =>
        new AttachEmailCommand(loginCredentials, authContext).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> HandleAttachConflict(
        IdentityErrorInfo? errorInfo, AuthenticationMethod authMethod) =>
        new HandleAttachConflictCommand(errorInfo, authMethod).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> Detach(AuthenticationMethod authMethod) =>
        new DetachCommand(authMethod).Execute(context);

    /// <summary>
    /// Adds a login to the signed-in account. If another account owns the login, the player chooses between the two accounts.
    /// </summary>
    /// <param name="authContext">Not used. The context is always <see cref="AuthContext.Recover"/>.</param>
    public Task<Result<AccountDetails, IdentityErrorInfo>> AttachAndHandleConflict(
        AuthenticationMethod authMethod, AuthContext authContext) =>
        HandleConflict(Attach(authMethod, AuthContext.Recover), authMethod);

    /// <inheritdoc cref="AttachAndHandleConflict"/>
    /// <param name="securityLoginCredentials">Not used. A security challenge is resolved when the service sends one.</param>
    public Task<Result<AccountDetails, IdentityErrorInfo>> AttachByCredentialsAndHandleConflict(
        LoginCredentials loginCredentials, SecurityLoginCredentials? securityLoginCredentials) =>
        HandleConflict(AttachByCredentials(loginCredentials, securityLoginCredentials: null), AuthenticationMethod.QuenzaSso);

    private async Task<Result<AccountDetails, IdentityErrorInfo>> HandleConflict(
        Task<Result<AccountDetails, IdentityErrorInfo>> attachTask, AuthenticationMethod authMethod)
    {
        var result = await attachTask;
        var isConflict = !result.IsSuccessful && result.ErrorValue.IdentityError == IdentityError.AttachConflict;
        return isConflict ? await HandleAttachConflict(result.ErrorValue, authMethod) : result;
    }
}
