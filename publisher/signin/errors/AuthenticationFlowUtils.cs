using System.Net.Mail;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <summary>What sign-in needs to know of logins, addresses and errors.</summary>
public static partial class AuthenticationFlowUtils
{
    /// <summary>Whether a text is one e-mail address and nothing else.</summary>
    public static bool IsValidEmail(string? email) => MailAddress.TryCreate(email, out var address) && address.Address == email;

    /// <summary>Whether a player signs in with an e-mail address that the publisher looks after.</summary>
    public static bool IsQuenzaEmailAccount(AuthenticationMethod method) =>
        method is AuthenticationMethod.QuenzaEmailUnverified
            or AuthenticationMethod.QuenzaEmailAuthCode
            or AuthenticationMethod.QuenzaEmailPassword
            or AuthenticationMethod.EmailToken;

    /// <summary>Whether a login tells which person it is, and not only which installation or player.</summary>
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

    /// <summary>The login as a log may show it.</summary>
    internal static string? WithoutSecret(this LoginCredentials? credentials) =>
        credentials == null ? null : new LoginCredentials(credentials.Type, credentials.Identifier, null, credentials.ExtraMetaData).ToString();
}
