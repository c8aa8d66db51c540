using Quenza.Core.QLogger;

namespace Quenza.Authentication.SignInWithApple;

/// <summary>Does nothing on this platform. On iOS, registers Sign in with Apple.</summary>
public class QdkDependencyAuthenticationSignInWithApple : Core.Qdk.Dependency<QdkDependencyAuthentication>
{
    public override void Init(Core.Qdk.Builder qdkBuilder) => Log<QdkDependencyAuthenticationSignInWithApple>.Info(
        "QdkDependencyAuthenticationSignInWithApple not installing channel on non-ios platform");
}

/// <summary>Does nothing on this platform. On iOS, registers the engine's implementation of Sign in with Apple.</summary>
public class QdkDependencyAuthenticationSignInWithAppleNexo : Core.Qdk.Dependency<QdkDependencyAuthenticationSignInWithApple>
{
    public override void Init(Core.Qdk.Builder qdkBuilder) => Log<QdkDependencyAuthenticationSignInWithAppleNexo>.Info(
        "QdkDependencyAuthenticationSignInWithAppleNexo not installing channel on non-ios platform");
}
