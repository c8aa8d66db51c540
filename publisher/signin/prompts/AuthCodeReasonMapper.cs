using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>Determines why a player is asked for a code. Used for statistics.</summary>
internal static class AuthCodeReasonMapper
{
    /// <summary>Returns why the player is asked for a code while signing in.</summary>
    public static TrackAuthCodeReason GetSignInReason(AuthContext context) => context switch
    {
        AuthContext.Create or AuthContext.Verify => TrackAuthCodeReason.OptionalVerification,
        AuthContext.Recover => TrackAuthCodeReason.LoginExisting,
        AuthContext.SecurityChallenge => TrackAuthCodeReason.SecurityChallenge,
        AuthContext.ChangeEmail => TrackAuthCodeReason.UpdateEmail,
        _ => LogUnexpectedContext(context, TrackAuthCodeReason.LoginExisting),
    };

    /// <param name="supportsAttribution">Whether to report attribution as a separate reason.</param>
    public static TrackAuthCodeReason GetVerificationReason(AuthContext context, bool supportsAttribution) => context switch
    {
        AuthContext.Recover or AuthContext.CreateOrRecover => TrackAuthCodeReason.VerificationRequired,
        AuthContext.SecurityChallenge => TrackAuthCodeReason.SecurityChallenge,
        AuthContext.AttributeEmail when supportsAttribution => TrackAuthCodeReason.EmailAttribution,
        _ => LogUnexpectedContext(context, TrackAuthCodeReason.VerificationRequired),
    };

    private static TrackAuthCodeReason LogUnexpectedContext(AuthContext context, TrackAuthCodeReason defaultReason)
    {
        Log<QuenzaAccountAuthCodeFlow>.Error($"Unexpected AuthContext: {{0}} defaulting to  TrackAuthCodeReason.{defaultReason}", context);
        return defaultReason;
    }
}
