/*
 * Carries the outcome of an Apple login to event handlers, as a credential or as an error with a
 * text.
 */
using Outside.Apple;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>Describes a successful sign-in with Apple.</summary>
public class AppleSignInLoginEventArgs(AppleIdCredential? appleIdCredential) : EventArgs
{
    /// <summary>
    /// Null when VSignInWithAppleWrapperNexo raises the event, so handlers must check it.
    /// </summary>
    public AppleIdCredential? AppleIdCredential { get; } = appleIdCredential;
}

public class AppleSignInErrorEventArgs(AppleSignInErrors error, string? errorMessage = null) : EventArgs
{
    public AppleSignInErrors Error { get; } = error;

    public string ErrorMessage { get; } = errorMessage ?? error.GetDescription();
}
