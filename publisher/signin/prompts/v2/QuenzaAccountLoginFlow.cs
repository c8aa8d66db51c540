using Quenza.Authentication.Impl;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2.Impl;

/// <inheritdoc/>
public sealed class QuenzaAccountLoginFlow(
    AuthenticationMethod authMethod,
    AuthenticationFlowTrackingBase tracking,
    AuthContext authContext,
    Func<LoginCredentials, Task<Result<AccountDetails, IdentityErrorInfo>>> submitFunc) : QuenzaAccountLoginFlowBase
{
    private readonly LoginPrompt _prompt = new LoginPrompt(
        authMethod,
        authContext switch
        {
            AuthContext.ChangeEmail => (action, context) => tracking.EmailEditAction(action, context),
            AuthContext.AttributeEmail => (action, context) => tracking.EmailAttributionAction(action, context),
            _ => (action, context) => tracking.FlowStep(authMethod, TrackFlowState.Connect, action, context),
        },
        credentials => SubmitSafely(submitFunc, credentials),
        missingIdentifierError: IdentityError.EmailAddressInvalid)
        .Open(PromptArguments.AreAllPresent((tracking, "tracking"), (submitFunc, "submitFunc")));

    public Task<Result<AccountDetails, IdentityErrorInfo>> CompletionTask => _prompt.CompletionTask;

    public override void Cancel() => _prompt.Cancel();

    public override void Fail(ErrorInfo<IdentityErrorInfo>? errorInfo)
    {
        if (_prompt.CheckIsOpen("Fail") && Preconditions.NotNull(errorInfo, "errorInfo"))
        {
            _prompt.Fail(errorInfo!.Error);
        }
    }

    public override Task<Result<AccountDetails, IdentityErrorInfo>> SubmitIdentifier(string? identifier) => _prompt.Submit(identifier);

    private static async Task<Result<AccountDetails, IdentityErrorInfo>> SubmitSafely(
        Func<LoginCredentials, Task<Result<AccountDetails, IdentityErrorInfo>>> submit, LoginCredentials credentials)
    {
        try
        {
            return await submit(credentials);
        }
        catch (Exception e)
        {
            var error = new IdentityErrorInfo(
                IdentityError.Unknown, IdentityErrorCategory.Login, $"Unexpected Exception {e}", credentials);
            return Result<AccountDetails, IdentityErrorInfo>.Error(error, error.Message, exception: e);
        }
    }
}
