using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>What the identity service and the service client want to have in other forms.</summary>
public static partial class AuthenticationFlowUtils
{
    /// <summary>The session in which requests are made in the name of an account.</summary>
    public static ServiceSession ToUserSession(AccountDetails account)
    {
        var player = account.GameAccount?.PlayerId ?? default;
        var session = new ServiceSession(
            null, player.ToQid(), Snid.QisGameAccount, new Snuid(player.ToString()), account.InstallCredentials?.Identifier);
        session.SetPlayerId(player);
        session.SetToken(account.QisToken?.Token, account.QisToken?.ExpiresAt ?? default);
        return session;
    }

    /// <summary>The ways in which the service lets a player answer its challenge; none when it does not say.</summary>
    internal static SecurityChallengeInfo? ReadChallenge(IdentityServiceError error) =>
        string.IsNullOrEmpty(error.Detail) ? null : SecurityChallengeInfo.ParseUnwrapping(new JsonReader(error.Detail));
}
