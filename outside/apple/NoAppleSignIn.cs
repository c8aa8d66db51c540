/*
 * Reports the sign-in feature as unavailable and throws for each request, so neither onSuccess nor
 * onError is ever called.
 */
namespace Outside.Apple;

/// <summary>Represents devices that do not support "Sign in with Apple".</summary>
public sealed class NoAppleSignIn : IAppleSignInPlatform
{
    public bool IsSupported => false;

    /// <summary>
    /// Discards the callback instead of throwing, so registering it works even without checking
    /// IsSupported.
    /// </summary>
    public void SetRevokedCallback(Action<string> onRevoked)
    {
    }

    public void QuickLogin(string nonce, string state, Action<AppleCredential> onSuccess, Action<AppleError> onError) => throw Refusal();

    public void Login(AppleLoginOptions options, string nonce, string state, Action<AppleCredential> onSuccess, Action<AppleError> onError) =>
        throw Refusal();

    public void GetCredentialState(string userId, Action<CredentialState> onSuccess, Action<AppleError> onError) => throw Refusal();

    /// <summary>
    /// Has nothing to deliver, because no request is ever accepted.
    /// </summary>
    public void Update()
    {
    }

    private static NotSupportedException Refusal() => new("AppleAuthManager is not supported in this platform");
}
