using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>Prompts for the code that verifies an e-mail address. Part of the legacy API.</summary>
public sealed class EmailVerificationAuthCodeFlow(
    AuthenticationFlowTrackingBase tracking,
    string identifier,
    AuthContext authContext,
    Func<LoginCredentials, Task<Result<LoginCredentials, AuthSecretError>>> submitFunc,
    Func<Task<Result<AuthSecretError>>> requestAuthCode) : QuenzaAccountAuthCodeFlowBase
{
    private readonly CodePrompt<AuthSecretError, Result<LoginCredentials, IdentityErrorInfo>> _prompt =
        new CodePrompt<AuthSecretError, Result<LoginCredentials, IdentityErrorInfo>>
        {
            CodeMethod = AuthenticationMethod.EmailToken,
            Tracking = tracking,
            Identifier = identifier,
            GetReason = () => AuthCodeReasonMapper.GetVerificationReason(authContext, supportsAttribution: false),
            SubmitFunc = submitFunc,
            RequestAuthCode = requestAuthCode,
            CreateAlreadyCompletedError = static () =>
                Result<AuthSecretError>.Error(AuthSecretError.Invalid, V2.Impl.EmailVerificationAuthCodeFlow.AlreadyCompletedMessage),
            CreateMissingCodeError = static () =>
                Result<AuthSecretError>.Error(AuthSecretError.Preconditions, V2.Impl.EmailVerificationAuthCodeFlow.MissingCodeMessage),
            CreateSuccessResult = static (_, returnedCredentials) =>
                Result<LoginCredentials, IdentityErrorInfo>.Success(returnedCredentials),
            CreateCancelledResult = V2.Impl.EmailVerificationAuthCodeFlow.CreateCancelledResult,
        }.Open(PromptArguments.AreAllPresent((tracking, "tracking"), (identifier, "identifier"), (submitFunc, "submit func delegate")));

    public override string Identifier => identifier;

    public override bool Optional => false;

    public override AuthContext AuthContext => authContext;

    public override AuthenticationMethod AuthMethod => AuthenticationMethod.EmailToken;

    public Task<Result<LoginCredentials, IdentityErrorInfo>> CompletionTask => _prompt.CompletionTask;

    public override void Cancel() => _prompt.Cancel();

    public override Task<Result<AuthSecretError>> SubmitCode(string? code) => _prompt.SubmitCode(code);

    public override Task<Result<AuthSecretError>> ResendCode() => _prompt.ResendCode();
}
