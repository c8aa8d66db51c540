using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Publisher.Tests.SignIn;

/// <summary>Simulates a social network on which the player has an account.</summary>
public sealed class SimulatedLoginChannel(AuthenticationMethod method, Func<LoginCredentials> signIn) : LoginChannelBase
{
    public int LogoutCount { get; private set; }

    /// <summary>Whether the player is already signed in to the social network.</summary>
    public bool IsSignedIn { get; set; }

    /// <summary>Completes when the network has signed the player out.</summary>
    public Task LogoutCompletion { get; set; } = Task.CompletedTask;

    public override AuthenticationMethod AuthenticationMethod => method;

    public override bool SupportsFrictionless => true;

    public override Task<bool> IsAuthenticated => Task.FromResult(IsSignedIn);

    public override Task<Result<LoginCredentials, LoginChannelErrorInfo>> Login() =>
        Task.FromResult(Result<LoginCredentials, LoginChannelErrorInfo>.Success(signIn()));

    public override Task<Result<LoginCredentials, LoginChannelErrorInfo>> LoginFrictionless() => IsSignedIn
        ? Login()
        : Task.FromResult(Result<LoginCredentials, LoginChannelErrorInfo>.Error(new LoginChannelErrorInfo(LoginChannelFailure.Canceled)));

    public override async Task<Result<LoginChannelErrorInfo>> Logout()
    {
        LogoutCount++;
        await LogoutCompletion;
        return Result<LoginChannelErrorInfo>.Success();
    }
}
