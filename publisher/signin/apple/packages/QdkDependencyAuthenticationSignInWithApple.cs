using Quenza.Core.QLogger;

namespace Quenza.Authentication.SignInWithApple;

/// <summary>Registers Sign in with Apple on iOS. Does nothing on this platform.</summary>
public class QdkDependencyAuthenticationSignInWithApple : Core.Qdk.Dependency<QdkDependencyAuthentication>
{
    public override void Init(Core.Qdk.Builder qdkBuilder) => Log<QdkDependencyAuthenticationSignInWithApple>.Info(
        "QdkDependencyAuthenticationSignInWithApple not installing channel on non-ios platform");
}

/// <summary>Registers the engine's implementation of Sign in with Apple on iOS. Does nothing on this platform.</summary>
public class QdkDependencyAuthenticationSignInWithAppleNexo : Core.Qdk.Dependency<QdkDependencyAuthenticationSignInWithApple>
{
    public override void Init(Core.Qdk.Builder qdkBuilder) => Log<QdkDependencyAuthenticationSignInWithAppleNexo>.Info(
        "QdkDependencyAuthenticationSignInWithAppleNexo not installing channel on non-ios platform");
}
