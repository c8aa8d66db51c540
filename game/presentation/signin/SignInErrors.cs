using Quenza.Authentication;
using Quenza.Qdk.Services.Identity;

namespace Vrelworks.Orchado;

/// <summary>Provides the error messages of the sign-in process for players.</summary>
internal static class SignInErrors
{
    /// <summary>Returns the message for an error, or an empty string if the player has cancelled the process.</summary>
    public static string Explain(IdentityErrorInfo error) => error.IdentityError switch
    {
        IdentityError.Canceled => "",
        IdentityError.EmailAddressInvalid => "This is no e-mail address.",
        IdentityError.EmailAddressUndeliverable => "No letter can reach this address.",
        IdentityError.AuthenticationCodeInvalid => "This is not the code. Look once more.",
        IdentityError.AuthenticationCodeExpired when error.ServiceError?.Category == IdentityServiceErrorCategory.AuthCodeExpired =>
            "This code has run out. Let us send you a new one.",
        IdentityError.AuthenticationCodeExpired => "This code has run out. A new one is on its way.",
        IdentityError.AuthenticationMethodAlreadyAttached => "Your account has such a login already.",
        IdentityError.AccountNotFound => "Nobody plays with this address yet.",
        IdentityError.AccountBanned or IdentityError.AccountInactive => "This account is closed.",
        IdentityError.CaptchaVerificationFailed => "The small task was not solved.",
        IdentityError.ConnectionFailed or IdentityError.ServiceTimeout => "The servers do not answer. Try again in a moment.",
        _ => "That did not work. Try again in a moment.",
    };
}
