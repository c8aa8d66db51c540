/*
 * Answers false to the support check and fails requests immediately with a NotSupportedException,
 * while the two members without a result do nothing.
 */
namespace Outside.Apple;

/// <summary>Represents devices that do not support "Sign in with Apple".</summary>
public sealed class UnsupportedAppleSignIn : IAppleSignInPlatform
{
    public bool IsSupported => false;

    /// <summary>
    /// The callback is not kept, so it never runs.
    /// </summary>
    public void SetRevokedCallback(Action<string> onRevoked)
    {
    }

    public void QuickLogin(string nonce, string state, Action<AppleCredential> onSuccess, Action<AppleError> onError) =>
        throw CreateException();

    public void Login(
        AppleLoginOptions options, string nonce, string state, Action<AppleCredential> onSuccess, Action<AppleError> onError) =>
        throw CreateException();

    public void GetCredentialState(string userId, Action<CredentialState> onSuccess, Action<AppleError> onError) => throw CreateException();

    /// <summary>
    /// Stays harmless when called in every frame, since no request can be waiting.
    /// </summary>
    public void Update()
    {
    }

    /// <summary>
    /// Only builds the exception; the calling members throw it.
    /// </summary>
    private static NotSupportedException CreateException() => new("AppleAuthManager is not supported in this platform");
}
