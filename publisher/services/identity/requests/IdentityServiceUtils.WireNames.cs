using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Identity;

/// <content>
/// Converts enum values to and from the names used by the service. Unknown values are logged and replaced by a default.
/// </content>
public static partial class IdentityServiceUtils
{
    public const VerificationMethod DefaultVerificationMethod = VerificationMethod.Code;

    /// <summary>
    /// The login methods, keyed by the names used by the service. "ANON" is missing, because it is only sent and never received.
    /// </summary>
    public static readonly IReadOnlyDictionary<string, AuthenticationMethod> LoginTypes = new Dictionary<string, AuthenticationMethod>
    {
        ["SSO"] = AuthenticationMethod.QuenzaSso,
        ["EMAIL_UNVERIFIED"] = AuthenticationMethod.QuenzaEmailUnverified,
        ["EMAIL_AUTHCODE"] = AuthenticationMethod.QuenzaEmailAuthCode,
        ["EMAIL_PASSWORD"] = AuthenticationMethod.QuenzaEmailPassword,
        ["PHONE"] = AuthenticationMethod.QuenzaPhone,
        ["FB"] = AuthenticationMethod.Facebook,
        ["AGC"] = AuthenticationMethod.AppleGameCenter,
        ["GPG"] = AuthenticationMethod.GooglePlayGames,
        ["SIWA"] = AuthenticationMethod.SignInWithApple,
        ["GOOGLE"] = AuthenticationMethod.SignInWithGoogle,
        ["LINE"] = AuthenticationMethod.Line,
        ["WEB_SESSION"] = AuthenticationMethod.WebSession,
        ["LINKING_SESSION"] = AuthenticationMethod.LinkingSession,
        ["STEAM"] = AuthenticationMethod.Steam,
        ["EMAIL_TOKEN"] = AuthenticationMethod.EmailToken,
        ["SNUID"] = AuthenticationMethod.SNUID,
        ["INSTALL_CREDENTIALS"] = AuthenticationMethod.InstallCredentials,
    }.AsReadOnly();

    public static readonly IReadOnlyDictionary<string, SecurityLoginType> SecurityChallengeLoginTypes =
        new Dictionary<string, SecurityLoginType>
        {
            ["FB"] = SecurityLoginType.Facebook,
            ["EMAIL_AUTHCODE"] = SecurityLoginType.QuenzaEmailAuth,
            ["EMAIL_PASSWORD"] = SecurityLoginType.QuenzaEmailPassword,
            ["CAPTCHA"] = SecurityLoginType.Captcha,
            ["EMAIL_TOKEN"] = SecurityLoginType.QuenzaEmailToken,
        }.AsReadOnly();

    public static string ToServiceString(this AuthenticationMethod method) =>
        (method == AuthenticationMethod.LegacyAnon ? "ANON" : FindServiceName(LoginTypes, method))
        ?? LogUnknownAndReturn("", "Unknown AuthenticationMethod {0}, returning empty string", method);

    public static string ToServiceString(this SecurityLoginType type) =>
        FindServiceName(SecurityChallengeLoginTypes, type)
        ?? LogUnknownAndReturn("", "Unknown SecurityLoginType {0}, returning empty string", type);

    public static string ToServiceString(this AdvertisementIdentitifer identifier) => identifier switch
    {
        AdvertisementIdentitifer.Idfa => "idfa",
        AdvertisementIdentitifer.Idfv => "idfv",
        AdvertisementIdentitifer.AndroidId => "android_id",
        AdvertisementIdentitifer.GoogleAdvertisingId => "goog_adv_id",
        _ => LogUnknownAndReturn("", "Unknown AdvertisementIdentitifer {0}, returning empty string", identifier),
    };

    public static string AuthContextToString(AuthContext context) => context switch
    {
        AuthContext.Create => "CREATE",
        AuthContext.Recover => "RECOVER",
        AuthContext.SecurityChallenge => "SECURITY_CHALLENGE",
        AuthContext.ChangeEmail => "CHANGE_EMAIL",
        AuthContext.Verify => "VERIFY",
        AuthContext.CreateOrRecover => "CREATE_OR_RECOVER",
        _ => LogUnknownAndReturn("SECURITY_CHALLENGE", "Unknown AuthenticationContext {0}, returning SECURITY_CHALLENGE", context),
    };

    public static string VerificationMethodToString(VerificationMethod method) => method switch
    {
        VerificationMethod.Code => "code",
        VerificationMethod.Link => "link",
        _ => LogUnknownAndReturn("code", "Unknown VerificationMethod {0}, returning {1}", method),
    };

    public static VerificationMethod StringToVerificationMethod(string? text) => text switch
    {
        "code" => VerificationMethod.Code,
        "link" => VerificationMethod.Link,
        _ => LogUnknownAndReturn(DefaultVerificationMethod, "Unknown JSON string {0} for VerificationMethod, returning {1}", text),
    };

    /// <summary>Returns the network that a login method belongs to.</summary>
    public static Snid ToSnid(this AuthenticationMethod method) => method switch
    {
        AuthenticationMethod.QuenzaSso or AuthenticationMethod.QuenzaEmailUnverified or AuthenticationMethod.QuenzaEmailAuthCode
            or AuthenticationMethod.QuenzaEmailPassword or AuthenticationMethod.QuenzaPhone or AuthenticationMethod.EmailToken =>
            Snid.QuenzaLogin,
        AuthenticationMethod.Facebook => Snid.Facebook,
        AuthenticationMethod.AppleGameCenter => Snid.AppleGameCenter,
        AuthenticationMethod.GooglePlayGames => Snid.GoogleGames,
        AuthenticationMethod.SignInWithApple => Snid.SignInWithApple,
        AuthenticationMethod.SignInWithGoogle => Snid.SignInWithGoogle,
        AuthenticationMethod.Line => Snid.Line,
        AuthenticationMethod.Steam => Snid.Steam,
        _ => LogUnknownAndReturn(Snid.QuenzaLogin, "Unknown AuthenticationMethod {0}, returning Snid.QuenzaLogin", method),
    };

    private static string? FindServiceName<T>(IReadOnlyDictionary<string, T> valuesByServiceName, T value) =>
        valuesByServiceName.FirstOrDefault(entry => EqualityComparer<T>.Default.Equals(entry.Value, value)).Key;

    private static TOut LogUnknownAndReturn<TIn, TOut>(TOut replacement, string message, TIn unknownValue)
    {
        Log<IdentityService>.Error(message, unknownValue, replacement);
        return replacement;
    }
}
