using Quenza.Core.Util;

namespace Quenza.Authentication.SignInWithApple;

/// <summary>The platform's interface to Sign in with Apple.</summary>
public abstract class SignInWithAppleWrapperBase
{
    public abstract Task<Result<SiwaLoginInfo, LoginChannelFailure>> Authenticate();

    /// <summary>Returns whether Apple still accepts the credentials of a player who has signed in.</summary>
    public abstract Task<SignInWithAppleCredentialState> GetCredentialState(string? userId);
}

/// <summary>The state of a player's Apple credentials.</summary>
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

/// <summary>An implementation for platforms without Sign in with Apple. Every sign-in fails.</summary>
public class SignInWithAppleWrapperNoOp : SignInWithAppleWrapperBase
{
    protected virtual string Reason => "NoOp implementation";

    public override Task<Result<SiwaLoginInfo, LoginChannelFailure>> Authenticate() =>
        Task.FromResult(Result<SiwaLoginInfo, LoginChannelFailure>.Error(LoginChannelFailure.NotSupported, Reason));

    public override Task<SignInWithAppleCredentialState> GetCredentialState(string? userId) =>
        Task.FromResult(SignInWithAppleCredentialState.NotAvailable);
}
