using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <inheritdoc/>
public sealed class QuenzaAccountAuthCodeFlow(
    AuthenticationMethod authMethod,
    AuthenticationFlowTrackingBase tracking,
    string identifier,
    AuthContext authContext,
    Func<LoginCredentials, Task<Result<LoginCredentials, AuthSecretError>>> submitFunc,
    Func<Task<Result<AuthSecretError>>> requestAuthCode) : QuenzaAccountAuthCodeFlowBase
{
    private readonly CodePrompt<AuthSecretError, LoginCredentials?> _prompt = new CodePrompt<AuthSecretError, LoginCredentials?>
    {
        CodeMethod = AuthenticationMethod.QuenzaEmailAuthCode,
        Tracking = tracking,
        Identifier = identifier,
        GetReason = () => AuthCodeReasonMapper.GetSignInReason(authContext),
        SubmitFunc = credentials => SubmitSafely(submitFunc, credentials),
        RequestAuthCode = requestAuthCode,
        CreateAlreadyCompletedError = static () => Result<AuthSecretError>.Error(AuthSecretError.Invalid),
        CreateMissingCodeError = static () => Result<AuthSecretError>.Error(AuthSecretError.Preconditions),
        CreateRejectedCodeError = static result => Result<AuthSecretError>.Error(result.ErrorInfo),
        CreateSuccessResult = static (submittedCredentials, _) => submittedCredentials,
        CreateCancelledResult = static () => null,
    }.Open(PromptArguments.AreAllPresent(
        (tracking, "tracking"), (identifier, "identifier"), (submitFunc, "submitFunc"), (requestAuthCode, "requestAuthCode")));

    public override string Identifier => identifier;

    public override bool Optional => authContext == AuthContext.Create;

    public override AuthContext AuthContext => authContext;

    public override AuthenticationMethod AuthMethod => authMethod;

    /// <summary>Completes with the submitted credentials, or with null if the player cancels.</summary>
    public Task<LoginCredentials?> CompletionTask => _prompt.CompletionTask;

    public override void Cancel() => _prompt.Cancel();

    public override Task<Result<AuthSecretError>> SubmitCode(string? code) => _prompt.SubmitCode(code);

    public override Task<Result<AuthSecretError>> ResendCode() => _prompt.ResendCode();

    private static async Task<Result<LoginCredentials, AuthSecretError>> SubmitSafely(
        Func<LoginCredentials, Task<Result<LoginCredentials, AuthSecretError>>> submit, LoginCredentials credentials)
    {
        try
        {
            return await submit(credentials);
        }
        catch (Exception e)
        {
            return Result<LoginCredentials, AuthSecretError>.Error(AuthSecretError.Unknown, "Exception during SubmitCode", exception: e);
        }
    }
}
