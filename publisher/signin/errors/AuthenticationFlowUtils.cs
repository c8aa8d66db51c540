using System.Net.Mail;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <summary>Helper methods for logins, e-mail addresses and errors in the sign-in flow.</summary>
public static partial class AuthenticationFlowUtils
{
    /// <summary>Returns whether the text is a valid e-mail address, without a display name.</summary>
    public static bool IsValidEmail(string? email) => MailAddress.TryCreate(email, out var address) && address.Address == email;

    /// <summary>Returns whether the method signs in to a publisher account with an e-mail address.</summary>
    public static bool IsQuenzaEmailAccount(AuthenticationMethod method) =>
        method is AuthenticationMethod.QuenzaEmailUnverified
            or AuthenticationMethod.QuenzaEmailAuthCode
            or AuthenticationMethod.QuenzaEmailPassword
            or AuthenticationMethod.EmailToken;

    /// <summary>Returns whether a sign-in with this method identifies a user account, and not just an installation or a player.</summary>
    public static bool IsUserAccountLevel(AuthenticationMethod method) =>
        IsQuenzaEmailAccount(method)
        || method is AuthenticationMethod.QuenzaSso
            or AuthenticationMethod.Facebook
            or AuthenticationMethod.SignInWithApple
            or AuthenticationMethod.SignInWithGoogle
            or AuthenticationMethod.WebSession
            or AuthenticationMethod.LinkingSession;

    public static bool? ToNullableBool(OptInChoice choice) => choice switch
    {
        OptInChoice.No => false,
        OptInChoice.Yes => true,
        _ => null,
    };

    public static ConsentSettings ToConsentSettings(ShowOptInConsentResult consent) => new(consent);

    /// <summary>Formats credentials for logs, without the secret.</summary>
    internal static string? ToStringWithoutSecret(this LoginCredentials? credentials) => credentials == null
        ? null
        : new LoginCredentials(credentials.Type, credentials.Identifier, secret: null, credentials.ExtraMetaData).ToString();
}
