using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Vrelworks.Framework.Services.Qdk;

/// <content>The two ways to open a session: with an account of the identity service, or with the studio's token.</content>
internal sealed partial class QdkLogin
{
    /// <summary>Returns whether the gateway rejected the token. If the gateway did not respond, the token may still be valid.</summary>
    private static bool IsTokenRejected(Result<ServiceClientJwtError> sessionResult) =>
        sessionResult.ErrorValue == ServiceClientJwtError.Invalid
        || sessionResult.ErrorInfo is { Exception: null, Message: not ServiceClientJwt.InvalidPlayerIdMessage };

    /// <summary>
    /// Opens a session. If the player is migrated to the identity service in the meantime, also signs them in with their new account.
    /// </summary>
    private async Task<LoginError?> OpenSession(AuthenticationMethod? authenticationMethod)
    {
        if (_client == null)
        {
            logger.Error("Qdk Session has failed because the publisher's services are not running.");
            return LoginError.Unknown;
        }

        if (UsesLegacyAuthentication)
        {
            var error = await OpenSessionWithToken();

            // The player may have been migrated during the request.
            if (UsesLegacyAuthentication)
            {
                return error;
            }
        }

        return await OpenSessionWithAccount(authenticationMethod);
    }

    /// <summary>Signs the player in with their account. Returns the error, or null if the session is open.</summary>
    private async Task<LoginError?> OpenSessionWithAccount(AuthenticationMethod? authenticationMethod)
    {
        var error = FindError(await _identityService!.Login(authenticationMethod));
        if (error == null)
        {
            logger.Debug("Qdk Session with QIS: {0}", _client!.Session?.Snid);
        }
        else
        {
            logger.Error("Qdk Login has failed via QIdentityService: {0}", error);
        }

        return error;
    }

    /// <summary>
    /// Opens a session with the publisher's token, for players who have not been migrated to the identity service. Returns the error, or
    /// null if the session is open or the player has been migrated in the meantime.
    /// </summary>
    private async Task<LoginError?> OpenSessionWithToken(bool isRetry = false)
    {
        var token = await _proxyService!.GetQJwtTokenAsync();
        if (token == null)
        {
            logger.Error("Qdk Session has failed because cannot get QJwtToken.");
            return LoginError.Unknown;
        }

        if (!UsesLegacyAuthentication)
        {
            // The player has been migrated, and the token would only open their old session.
            return null;
        }

        logger.Debug("The publisher's token is available.");
        var previousSession = _client!.Session;
        var sessionResult = await _client.SetSessionFromJwt(token.GetAuthorizationHeaderValue());
        if (sessionResult.IsSuccessful)
        {
            _token = token;
            logger.Debug("Qdk Session with JWT: {0}", _client.Session?.Snid);
            return null;
        }

        // Another login may have replaced the session in the meantime. In that case, the failure says nothing about the token.
        var isSessionUnchanged = _client.Session == previousSession;
        if (UsesLegacyAuthentication && IsTokenRejected(sessionResult) && !isRetry && isSessionUnchanged)
        {
            _proxyService.ClearCachedQJwtToken(token);
            return await OpenSessionWithToken(isRetry: true);
        }

        logger.Error("Qdk Session has failed: " + sessionResult.ErrorValue);
        return LoginError.Unknown;
    }
}
