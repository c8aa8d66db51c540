/*
 * Defines the data that the social network service passes to its event handlers after a login or
 * an error.
 */
namespace Vrelworks.Framework.Services.Facebook;

public delegate void FacebookErrorEventHandler(object? sender, FacebookErrorEventArgs args);

/// <summary>Describes a successful login.</summary>
public class FacebookLoginEventArgs(IFacebookToken? currentToken) : EventArgs
{
    public IFacebookToken? CurrentToken { get; } = currentToken;
}

public class FacebookErrorEventArgs(string? errorMessage) : EventArgs
{
    public string? errorMessage { get; } = errorMessage;
}

/// <summary>
/// Adds the reason, so that handlers can tell failures apart without reading the message, which may
/// be null.
/// </summary>
public class FacebookLoginErrorEventArgs(LoginFailureReason failureReason, string? errorMessage) : FacebookErrorEventArgs(errorMessage)
{
    public LoginFailureReason failureReason { get; } = failureReason;
}
