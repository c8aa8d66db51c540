using Quenza.Authentication;
using Quenza.Qdk.Services.Identity;

namespace Vrelworks.Orchado;

/// <summary>Provides the error messages that players see while signing in.</summary>
internal static class SignInErrorMessages
{
    /// <summary>
    /// Returns the message that the player sees if signing in or changing their account fails, or an empty string if they have cancelled
    /// the operation.
    /// </summary>
    public static string GetMessage(IdentityErrorInfo error) => error.IdentityError switch
    {
        IdentityError.Canceled => "",
        IdentityError.EmailAddressInvalid => "This is not a valid e-mail address.",
        IdentityError.EmailAddressUndeliverable => "This address cannot receive e-mails.",
        IdentityError.AuthenticationCodeInvalid => "This code is not correct. Please check it again.",
        IdentityError.AuthenticationCodeExpired when error.ServiceError?.Category == IdentityServiceErrorCategory.AuthCodeExpired =>
            "This code has expired. Please request a new one.",
        IdentityError.AuthenticationCodeExpired => "This code is no longer valid. We have sent you a new one.",
        IdentityError.AuthenticationMethodAlreadyAttached when error.Category is IdentityErrorCategory.EmailUpdate
            or IdentityErrorCategory.EmailAttribution => "This address belongs to another account.",
        IdentityError.AuthenticationMethodAlreadyAttached => "Your account already has a login of this kind.",
        IdentityError.AccountNotFound => "There is no account with this e-mail address.",
        IdentityError.AccountBanned or IdentityError.AccountInactive => "This account is closed.",
        IdentityError.CaptchaVerificationFailed => "The task was not solved.",
        IdentityError.ConnectionFailed or IdentityError.ServiceTimeout => "The servers are not responding. Please try again in a moment.",
        _ => "That did not work. Please try again in a moment.",
    };
}
