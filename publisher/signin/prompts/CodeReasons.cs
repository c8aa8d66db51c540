using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>Returns the reason for which a player is asked for a code, for statistics.</summary>
internal static class CodeReasons
{
    public static TrackAuthCodeReason ForSignIn(AuthContext context) => context switch
    {
        AuthContext.Create or AuthContext.Verify => TrackAuthCodeReason.OptionalVerification,
        AuthContext.Recover => TrackAuthCodeReason.LoginExisting,
        AuthContext.SecurityChallenge => TrackAuthCodeReason.SecurityChallenge,
        AuthContext.ChangeEmail => TrackAuthCodeReason.UpdateEmail,
        _ => Unexpected(context, TrackAuthCodeReason.LoginExisting),
    };

    /// <param name="knowsAttribution">Whether to report attribution as a separate reason.</param>
    public static TrackAuthCodeReason ForAddress(AuthContext context, bool knowsAttribution) => context switch
    {
        AuthContext.Recover or AuthContext.CreateOrRecover => TrackAuthCodeReason.VerificationRequired,
        AuthContext.SecurityChallenge => TrackAuthCodeReason.SecurityChallenge,
        AuthContext.AttributeEmail when knowsAttribution => TrackAuthCodeReason.EmailAttribution,
        _ => Unexpected(context, TrackAuthCodeReason.VerificationRequired),
    };

    private static TrackAuthCodeReason Unexpected(AuthContext context, TrackAuthCodeReason reason)
    {
        Log<QuenzaAccountAuthCodeFlow>.Error($"Unexpected AuthContext: {{0}} defaulting to  TrackAuthCodeReason.{reason}", context);
        return reason;
    }
}
