using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <inheritdoc/>
public sealed class QuenzaAccountLoginFlow(
    AuthenticationMethod authMethod,
    AuthenticationFlowTrackingBase tracking,
    bool isUpdateEmailFlow,
    Func<LoginCredentials, Task<Result<AccountDetails, IdentityErrorInfo>>> submitFunc) : QuenzaAccountLoginFlowBase
{
    private readonly LoginPrompt _prompt = new LoginPrompt(
        authMethod,
        isUpdateEmailFlow
            ? (action, context) => tracking.EmailEditAction(action, context)
            : (action, context) => tracking.FlowStep(authMethod, TrackFlowState.Connect, action, context),
        submitFunc,
        missingIdentifierError: IdentityError.Preconditions)
        .Open(PromptArguments.AreAllPresent((tracking, "tracking"), (submitFunc, "submitFunc")));

    public Task<Result<AccountDetails, IdentityErrorInfo>> CompletionTask => _prompt.CompletionTask;

    public override void Cancel() => _prompt.Cancel();

    public override void Fail(ErrorInfo<Either<AttachConflict, LoginErrorInfo>>? errorInfo)
    {
        if (_prompt.CheckIsOpen("Fail") && Preconditions.NotNull(errorInfo, "errorInfo"))
        {
            _prompt.Fail(AuthenticationFlowUtils.ToIdentityErrorInfo(errorInfo!.Error));
        }
    }

    public override async Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> SubmitIdentifier(string? identifier) =>
        AuthenticationFlowUtils.ToLoginEitherResult(await _prompt.Submit(identifier));
}
