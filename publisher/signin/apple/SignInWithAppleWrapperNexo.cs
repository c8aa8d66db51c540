using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Authentication.SignInWithApple;

/// <summary>The engine's implementation of Sign in with Apple. This platform does not support it, so every sign-in fails.</summary>
public sealed class SignInWithAppleWrapperNexo : SignInWithAppleWrapperNoOp
{
    protected override string Reason => "Non-iOS implementation";

    public override Task<Result<SiwaLoginInfo, LoginChannelFailure>> Authenticate()
    {
        Log<SignInWithAppleWrapperNexo>.Trace("Signing in with apple id for other than iOS platforms");
        return base.Authenticate();
    }
}
