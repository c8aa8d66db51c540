using System.Globalization;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using SessionResult = Quenza.Core.Util.Result<Quenza.Qdk.Services.Common.ServiceSession, Quenza.Qdk.Services.Common.ServiceClientJwtError>;

namespace Quenza.Qdk.Services.Common;

/// <summary>Exchanges another system's JSON web token (JWT) for a session.</summary>
public class ServiceClientJwt(ServiceClientBase serviceClient)
{
    public const string ZavSessionUrl = "session";
    public const string PlayerIdParam = "playerId";
    public const string SnidParam = "networkId";
    public const string ExpirationParam = "expiration";
    public const string ErrorMessageHeader = "Error-Message";

    /// <summary>The error message if the server has sent neither a valid player ID nor an error message of its own.</summary>
    public const string InvalidPlayerIdMessage = "Invalid Player ID";

    private const string JwtPrefix = "JWT.";

    /// <summary>Reads the session data from a response. A number that is missing, not positive or of another type becomes null.</summary>
    /// <param name="kvp">The members of the response, keyed by name.</param>
    public static (long? PlayerId, Snid? Snid, DateTime? Expiration) GetSessionData(Dictionary<string, object?> kvp)
    {
        var playerId = ReadPositiveNumber(PlayerIdParam);
        var networkId = ReadPositiveNumber(SnidParam);
        var expirationSeconds = ReadPositiveNumber(ExpirationParam);

        Snid? snid = null;
        if (networkId != null)
        {
            var customName = string.Create(CultureInfo.InvariantCulture, $"CustomSnidName{networkId}");
            snid = Snid.GetOrCreateSnid(checked((int)networkId.Value), customName);
        }

        DateTime? expiration = expirationSeconds == null ? null : TimeUtil.TimestampToDateTime(expirationSeconds.Value);
        return (playerId, snid, expiration);

        long? ReadPositiveNumber(string name) => kvp.GetValueOrDefault(name) is long number && number > 0 ? number : null;
    }

    public static ServiceSession CreateServiceSession(long playerId, Snid snid) =>
        new(password: null, new Qid(playerId), snid, new Snuid(StringUtil.ToStringInvariant(playerId)));

    /// <summary>Returns the session for a JWT. Requests the player's ID from the server if <paramref name="playerId"/> is null.</summary>
    public async Task<SessionResult> SessionFromJwt(string? jwt, long? playerId = null, Snid? snid = null)
    {
        if (jwt == null || jwt.Length <= JwtPrefix.Length || !jwt.StartsWith(JwtPrefix, StringComparison.Ordinal))
        {
            Log<ServiceClientJwt>.Error("JWT is empty or invalid");
            return SessionResult.Error(ServiceClientJwtError.Invalid, "Invalid JWT");
        }

        try
        {
            DateTime? expiration = null;
            string? errorMessage = null;
            if (playerId == null)
            {
                var response = await RequestSessionData(jwt).ConfigureAwait(true);
                errorMessage = response.Response?.GetHeader(ErrorMessageHeader);
                if (response.IsSuccessful)
                {
                    (playerId, snid, expiration) = GetSessionData(response.ResponseValue!);
                }
            }

            if (playerId == null)
            {
                return SessionResult.Error(
                    ServiceClientJwtError.Internal, string.IsNullOrEmpty(errorMessage) ? InvalidPlayerIdMessage : errorMessage);
            }

            return SessionResult.Success(CreateSession(jwt, playerId.Value, snid ?? Snid.QisGameAccount, expiration));
        }
        catch (Exception e)
        {
            Log<ServiceClientJwt>.Error(e, "{0}", e.Message);
            return SessionResult.Error(ServiceClientJwtError.Internal, e.Message, exception: e);
        }
    }

    private static ServiceSession CreateSession(string jwt, long playerId, Snid snid, DateTime? expiration)
    {
        var session = CreateServiceSession(playerId, snid);
        session.SetToken(jwt, expiration ?? DateTime.MaxValue);
        session.SetPlayerId(new Pid(playerId));
        return session;
    }

    private Task<ServiceClientResult<Dictionary<string, object?>>> RequestSessionData(string jwt)
    {
        var settings = new ServicesSettings.Builder(serviceClient.Settings!)
        {
            AllowCustomServiceUrl = true,
            QuenzaServiceUrl = ServicesSettings.ExternalServicesUrl,
        }.Build();
        var headers = new Dictionary<string, string> { ["Authorization"] = jwt };
        return serviceClient.SimpleRequestJson(ZavSessionUrl, WebMethod.Get, requestParams: null, headers, settings);
    }
}
