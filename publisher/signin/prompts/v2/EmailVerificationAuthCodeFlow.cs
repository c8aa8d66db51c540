using Quenza.Authentication.Impl;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2.Impl;

/// <summary>Prompts for the code that verifies an e-mail address.</summary>
public sealed class EmailVerificationAuthCodeFlow(
    AuthenticationFlowTrackingBase tracking,
    string identifier,
    AuthContext authContext,
    Func<LoginCredentials, Task<Result<LoginCredentials, IdentityErrorInfo>>> submitFunc,
    Func<Task<Result<IdentityErrorInfo>>> requestAuthCode) : QuenzaAccountAuthCodeFlowBase
{
    internal const string AlreadyCompletedMessage = "Task is already completed/canceled/faulted.";
    internal const string MissingCodeMessage = "Auth code is null or empty.";

    private readonly CodePrompt<IdentityErrorInfo, Result<LoginCredentials, IdentityErrorInfo>> _prompt =
        new CodePrompt<IdentityErrorInfo, Result<LoginCredentials, IdentityErrorInfo>>
        {
            CodeMethod = AuthenticationMethod.EmailToken,
            Tracking = tracking,
            Identifier = identifier,
            GetReason = () => AuthCodeReasonMapper.GetVerificationReason(authContext, supportsAttribution: true),
            SubmitFunc = submitFunc,
            RequestAuthCode = requestAuthCode,
            CreateAlreadyCompletedError = static () =>
                QuenzaAccountAuthCodeFlow.Error(IdentityError.AuthenticationCodeInvalid, AlreadyCompletedMessage),
            CreateMissingCodeError = static () => QuenzaAccountAuthCodeFlow.Error(IdentityError.Preconditions, MissingCodeMessage),
            CreateSuccessResult = static (_, returnedCredentials) =>
                Result<LoginCredentials, IdentityErrorInfo>.Success(returnedCredentials),
            CreateCancelledResult = CreateCancelledResult,
        }.Open(PromptArguments.AreAllPresent((tracking, "tracking"), (identifier, "identifier"), (submitFunc, "submit func delegate")));

    public override string Identifier => identifier;

    public override bool VerificationOptional => false;

    public override AuthContext AuthContext => authContext;

    public override AuthenticationMethod AuthMethod => AuthenticationMethod.EmailToken;

    public Task<Result<LoginCredentials, IdentityErrorInfo>> CompletionTask => _prompt.CompletionTask;

    public override void Cancel() => _prompt.Cancel();

    public override Task<Result<IdentityErrorInfo>> SubmitCode(string? code) => _prompt.SubmitCode(code);

    public override Task<Result<IdentityErrorInfo>> ResendCode() => _prompt.ResendCode();

    internal static Result<LoginCredentials, IdentityErrorInfo> CreateCancelledResult() =>
        Result<LoginCredentials, IdentityErrorInfo>.Error(
            new IdentityErrorInfo(IdentityError.Canceled, IdentityErrorCategory.EmailVerification));
}
