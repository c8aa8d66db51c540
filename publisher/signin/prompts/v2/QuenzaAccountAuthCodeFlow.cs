using Quenza.Authentication.Impl;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2.Impl;

/// <inheritdoc/>
public sealed class QuenzaAccountAuthCodeFlow(
    AuthenticationMethod authMethod,
    AuthenticationFlowTrackingBase tracking,
    string identifier,
    AuthContext authContext,
    Func<LoginCredentials, Task<Result<LoginCredentials, IdentityErrorInfo>>> submitFunc,
    Func<Task<Result<IdentityErrorInfo>>> requestAuthCode) : QuenzaAccountAuthCodeFlowBase
{
    private readonly CodePrompt<IdentityErrorInfo, LoginCredentials?> _prompt = new CodePrompt<IdentityErrorInfo, LoginCredentials?>
    {
        CodeMethod = AuthenticationMethod.QuenzaEmailAuthCode,
        Tracking = tracking,
        Identifier = identifier,
        GetReason = () => ConvertToAuthCodeReason(authContext),
        SubmitFunc = submitFunc,
        RequestAuthCode = requestAuthCode,
        CreateAlreadyCompletedError = static () => Error(IdentityError.AuthenticationCodeInvalid),
        CreateMissingCodeError = static () => Error(IdentityError.Preconditions),
        CreateSuccessResult = static (submittedCredentials, _) => submittedCredentials,
        CreateCancelledResult = static () => null,
    }.Open(PromptArguments.AreAllPresent(
        (tracking, "tracking"), (identifier, "identifier"), (submitFunc, "submitFunc"), (requestAuthCode, "requestAuthCode")));

    public override string Identifier => identifier;

    public override bool VerificationOptional => authContext == AuthContext.Create;

    public override AuthContext AuthContext => authContext;

    public override AuthenticationMethod AuthMethod => authMethod;

    /// <summary>Completes with the submitted credentials, or with null if the player cancels.</summary>
    public Task<LoginCredentials?> CompletionTask => _prompt.CompletionTask;

    public static TrackAuthCodeReason ConvertToAuthCodeReason(AuthContext authContext) => AuthCodeReasonMapper.GetSignInReason(authContext);

    public override void Cancel() => _prompt.Cancel();

    public override Task<Result<IdentityErrorInfo>> SubmitCode(string? code) => _prompt.SubmitCode(code);

    public override Task<Result<IdentityErrorInfo>> ResendCode() => _prompt.ResendCode();

    internal static Result<IdentityErrorInfo> Error(IdentityError error, string? message = null) =>
        Result<IdentityErrorInfo>.Error(new IdentityErrorInfo(error, IdentityErrorCategory.AuthenticationSecret, message), message);
}
