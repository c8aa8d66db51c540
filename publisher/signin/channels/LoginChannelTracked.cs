using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>Wraps a login channel to report its steps to analytics and to convert its exceptions to errors.</summary>
/// <remarks>
/// A player who has signed out is never signed in again without being asked, even if the channel signs them out late or not at all.
/// </remarks>
/// <param name="accountStore">Stores which channels the player has signed out of, so that this information survives a restart.</param>
public sealed class LoginChannelTracked(
    LoginChannelBase loginChannel, AuthenticationFlowTrackingBase tracking, AccountStoreBase? accountStore = null) : LoginChannelBase
{
    public override AuthenticationMethod AuthenticationMethod => loginChannel.AuthenticationMethod;

    public override bool SupportsFrictionless => loginChannel.SupportsFrictionless;

    public override Task<bool> IsAuthenticated => loginChannel.IsAuthenticated;

    public override async Task<Result<LoginCredentials, LoginChannelErrorInfo>> Login()
    {
        var result = await RunTracked(
            TrackFlowState.Connect, loginChannel.Login, "Login", Result<LoginCredentials, LoginChannelErrorInfo>.Error);
        if (result.IsSuccessful)
        {
            accountStore?.StoreSignedOutState(AuthenticationMethod, hasSignedOut: false);
        }

        return result;
    }

    public override Task<Result<LoginCredentials, LoginChannelErrorInfo>> LoginFrictionless()
    {
        // A player who has signed out must not be signed in again without being asked, so this login counts as cancelled.
        var hasSignedOut = accountStore?.HasSignedOutOf(AuthenticationMethod) == true;
        return RunTracked(
            TrackFlowState.ConnectFrictionless,
            hasSignedOut ? CreateCancelledResult : loginChannel.LoginFrictionless,
            "Login",
            Result<LoginCredentials, LoginChannelErrorInfo>.Error);
    }

    public override Task<Result<LoginChannelErrorInfo>> Logout()
    {
        accountStore?.StoreSignedOutState(AuthenticationMethod, hasSignedOut: true);
        return RunTracked(TrackFlowState.Logout, loginChannel.Logout, "Logout", Result<LoginChannelErrorInfo>.Error);
    }

    private static Task<Result<LoginCredentials, LoginChannelErrorInfo>> CreateCancelledResult() => Task.FromResult(
        Result<LoginCredentials, LoginChannelErrorInfo>.Error(new LoginChannelErrorInfo(LoginChannelFailure.Canceled), "Login Canceled"));

    private async Task<T> RunTracked<T>(
        TrackFlowState state,
        Func<Task<T>> runOperation,
        string operationName,
        Func<LoginChannelErrorInfo, string?, ErrorInfo?, Exception?, T> createError)
        where T : Result<LoginChannelErrorInfo>
    {
        tracking.FlowStep(AuthenticationMethod, state, TrackPromptAction.Submit);
        var result = await RunSafely(state, runOperation, operationName, createError);
        TrackResult(state, result);
        return result;
    }

    private static async Task<T> RunSafely<T>(
        TrackFlowState state,
        Func<Task<T>> runOperation,
        string operationName,
        Func<LoginChannelErrorInfo, string?, ErrorInfo?, Exception?, T> createError)
        where T : Result<LoginChannelErrorInfo>
    {
        try
        {
            return await runOperation();
        }
        catch (OperationCanceledException e)
        {
            return createError(new LoginChannelErrorInfo(LoginChannelFailure.Canceled), $"{operationName} Canceled", null, e);
        }
        catch (Exception e)
        {
            var message = $"Exception during {operationName}";
            if (state == TrackFlowState.Connect)
            {
                message += $": {e.Message}";
            }

            return createError(new LoginChannelErrorInfo(LoginChannelFailure.Unknown), message, null, e);
        }
    }

    private void TrackResult(TrackFlowState state, Result<LoginChannelErrorInfo> result)
    {
        if (result.IsSuccessful)
        {
            tracking.FlowStep(AuthenticationMethod, state, TrackPromptAction.Success);
        }
        else if (result.ErrorValue is { LoginChannelFailure: LoginChannelFailure.Canceled })
        {
            // Cancellations are always recorded as part of connecting, regardless of the operation.
            tracking.FlowStep(AuthenticationMethod, TrackFlowState.Connect, TrackPromptAction.Cancel);
        }
        else if (result.ErrorValue is { } error)
        {
            tracking.FlowStep(AuthenticationMethod, state, TrackPromptAction.Fail, error.ToString());
        }
    }
}
