using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <content>Converts accounts to sessions, and parses the details of errors.</content>
public static partial class AuthenticationFlowUtils
{
    /// <summary>Creates the session that authorises requests for an account.</summary>
    public static ServiceSession ToUserSession(AccountDetails account)
    {
        var playerId = account.GameAccount?.PlayerId ?? default;
        var session = new ServiceSession(
            password: null, playerId.ToQid(), Snid.QisGameAccount, new Snuid(playerId.ToString()), account.InstallCredentials?.Identifier);
        session.SetPlayerId(playerId);
        session.SetToken(account.QisToken?.Token, account.QisToken?.ExpiresAt ?? default);
        return session;
    }

    /// <summary>
    /// Parses the methods that the player can use to resolve a security challenge. Returns null if the service sent none.
    /// </summary>
    internal static SecurityChallengeInfo? ParseSecurityChallenge(IdentityServiceError error) =>
        string.IsNullOrEmpty(error.Detail) ? null : SecurityChallengeInfo.ParseUnwrapping(new JsonReader(error.Detail));

    /// <summary>
    /// Returns the ID of the account that already owns a login, or null if the identity service did not send a valid one.
    /// </summary>
    /// <param name="errorMessage">The message to log if the ID cannot be read.</param>
    internal static Pid? ParseOwnerId(IdentityServiceError error, LoggerBase logger, string errorMessage)
    {
        if (string.IsNullOrEmpty(error.Detail))
        {
            return null;
        }

        try
        {
            var playerId = AttachConflictDetails.Parse(new JsonReader(error.Detail))?.RemotePlayerId;
            return playerId?.Value > 0 ? playerId : null;
        }
        catch (Exception e)
        {
            // The detail may be localized text, for which the JSON reader throws different exceptions than for malformed JSON.
            logger.Error(e, errorMessage);
            return null;
        }
    }
}
