using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <content>Converts accounts to sessions, and parses security challenges.</content>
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
}
