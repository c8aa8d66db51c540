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
        Reason = () => CodeReasons.ForSignIn(authContext),
        SubmitFunc = credentials => Guarded(submitFunc, credentials),
        RequestAuthCode = requestAuthCode,
        AfterTheEnd = static () => Result<AuthSecretError>.Error(AuthSecretError.Invalid),
        WithoutCode = static () => Result<AuthSecretError>.Error(AuthSecretError.Preconditions),
        Refused = static result => Result<AuthSecretError>.Error(result.ErrorInfo),
        Accepted = static (sent, _) => sent,
        Cancelled = static () => null,
    }.Open(PromptParts.AreThere(
        (tracking, "tracking"), (identifier, "identifier"), (submitFunc, "submitFunc"), (requestAuthCode, "requestAuthCode")));

    public override string Identifier => identifier;

    public override bool Optional => authContext == AuthContext.Create;

    public override AuthContext AuthContext => authContext;

    public override AuthenticationMethod AuthMethod => authMethod;

    /// <summary>Completes with the submitted credentials, or with null if the player has cancelled.</summary>
    public Task<LoginCredentials?> CompletionTask => _prompt.CompletionTask;

    public override void Cancel() => _prompt.Cancel();

    public override Task<Result<AuthSecretError>> SubmitCode(string? code) => _prompt.SubmitCode(code);

    public override Task<Result<AuthSecretError>> ResendCode() => _prompt.ResendCode();

    private static async Task<Result<LoginCredentials, AuthSecretError>> Guarded(
        Func<LoginCredentials, Task<Result<LoginCredentials, AuthSecretError>>> submit, LoginCredentials credentials)
    {
        try
        {
            return await submit(credentials);
        }
        catch (Exception e)
        {
            return Result<LoginCredentials, AuthSecretError>.Error(AuthSecretError.Unknown, "Exception during SubmitCode", null, e);
        }
    }
}
