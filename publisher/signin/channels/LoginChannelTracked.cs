using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>Counts the steps of a login channel, and turns its exceptions into failures.</summary>
public sealed class LoginChannelTracked(LoginChannelBase loginChannel, AuthenticationFlowTrackingBase tracking) : LoginChannelBase
{
    public override AuthenticationMethod AuthenticationMethod => loginChannel.AuthenticationMethod;

    public override bool SupportsFrictionless => loginChannel.SupportsFrictionless;

    public override Task<bool> IsAuthenticated() => loginChannel.IsAuthenticated();

    public override Task<Result<LoginCredentials, LoginChannelErrorInfo>> Login() =>
        Track(TrackFlowState.Connect, loginChannel.Login, "Login", Result<LoginCredentials, LoginChannelErrorInfo>.Error);

    public override Task<Result<LoginCredentials, LoginChannelErrorInfo>> LoginFrictionless() => Track(
        TrackFlowState.ConnectFrictionless,
        loginChannel.LoginFrictionless,
        "Login",
        Result<LoginCredentials, LoginChannelErrorInfo>.Error);

    public override Task<Result<LoginChannelErrorInfo>> Logout() =>
        Track(TrackFlowState.Logout, loginChannel.Logout, "Logout", Result<LoginChannelErrorInfo>.Error);

    private async Task<T> Track<T>(
        TrackFlowState state, Func<Task<T>> run, string operation, Func<LoginChannelErrorInfo, string?, ErrorInfo?, Exception?, T> fail)
        where T : Result<LoginChannelErrorInfo>
    {
        tracking.FlowStep(AuthenticationMethod, state, TrackPromptAction.Submit);
        T result;
        try
        {
            result = await run();
        }
        catch (OperationCanceledException e)
        {
            result = fail(new LoginChannelErrorInfo(LoginChannelFailure.Canceled), $"{operation} Canceled", null, e);
        }
        catch (Exception e)
        {
            var message = state == TrackFlowState.Connect ? $"Exception during {operation}: {e.Message}" : $"Exception during {operation}";
            result = fail(new LoginChannelErrorInfo(LoginChannelFailure.Unknown), message, null, e);
        }

        if (result.IsSuccessful)
        {
            tracking.FlowStep(AuthenticationMethod, state, TrackPromptAction.Success);
        }
        else if (result.ErrorValue is { LoginChannelFailure: LoginChannelFailure.Canceled })
        {
            tracking.FlowStep(AuthenticationMethod, TrackFlowState.Connect, TrackPromptAction.Cancel);
        }
        else if (result.ErrorValue is { } error)
        {
            tracking.FlowStep(AuthenticationMethod, state, TrackPromptAction.Fail, error.ToString());
        }

        return result;
    }
}
