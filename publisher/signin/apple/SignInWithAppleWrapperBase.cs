using Quenza.Core.Util;

namespace Quenza.Authentication.SignInWithApple;

/// <summary>Sign in with Apple as the platform offers it.</summary>
public abstract class SignInWithAppleWrapperBase
{
    public abstract Task<Result<SiwaLoginInfo, LoginChannelFailure>> Authenticate();

    /// <summary>Whether Apple still knows a player who has signed in.</summary>
    public abstract Task<SignInWithAppleCredentialState> GetCredentialState(string? userId);
}

public enum SignInWithAppleCredentialState
{
    Precondition = -2,
    NotAvailable = -1,
    Revoked = 0,
    Authorized = 1,
    NotFound = 2,
    Transferred = 3,
    Unknown = 4,
}

/// <summary>Offers nothing.</summary>
public class SignInWithAppleWrapperNoOp : SignInWithAppleWrapperBase
{
    protected virtual string Reason => "NoOp implementation";

    public override Task<Result<SiwaLoginInfo, LoginChannelFailure>> Authenticate() =>
        Task.FromResult(Result<SiwaLoginInfo, LoginChannelFailure>.Error(LoginChannelFailure.NotSupported, Reason));

    public override Task<SignInWithAppleCredentialState> GetCredentialState(string? userId) =>
        Task.FromResult(SignInWithAppleCredentialState.NotAvailable);
}
