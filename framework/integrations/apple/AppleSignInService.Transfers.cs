using System.Text;
using Nexo;
using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <content>
/// Retrieves the player's new Apple identifiers after the transfer of the game to another publisher. The authentication token for these
/// requests is stored across restarts.
/// </content>
public partial class AppleSignInService
{
    private PublisherMigrationServiceAdapter? _migrationAdapter;
    private string? _publisherMigrationAuthToken;

    private static string SdkVersion => Facebook.SocialNetworkServicesConsts.SdkVersion;

    private static List<string> Audience => AppleSignInServiceConsts.Config.PublisherMigrationAud;

    public void GetSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback)
    {
        CallWithAuthToken(SendRequest, errorCallback);

        void SendRequest()
        {
            var request = new GetSIWATransfersRequest(_userService!.GetUserId(), SdkVersion, Audience)
            {
                AuthToken = _publisherMigrationAuthToken,
            };
            _migrationAdapter!.GetSIWATransfersForUser(
                request,
                response => successCallback?.Invoke(new SIWATransferEventArgs(response.transfers ?? [])),
                _ => errorCallback?.Invoke());
        }
    }

    public void CompleteSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback)
    {
        CallWithAuthToken(SendRequest, errorCallback);

        void SendRequest()
        {
            var request = new CompleteSIWATransfersRequest(_userService!.GetUserId(), SdkVersion, Audience)
            {
                AuthToken = _publisherMigrationAuthToken,
            };
            _migrationAdapter!.CompleteSIWATransfersForUser(
                request,
                response => successCallback?.Invoke(new SIWATransferEventArgs(response.transfers ?? [])),
                _ => errorCallback?.Invoke());
        }
    }

    /// <summary>Sends a request that needs the authentication token. If the stored token is invalid, requests a new token first.</summary>
    private void CallWithAuthToken(Action sendRequest, Action? errorCallback)
    {
        if (IsPublisherMigrationAuthTokenValid())
        {
            sendRequest();
            return;
        }

        _migrationAdapter!.Authenticate(
            new AuthenticateRequest(_userService!.GetUserId(), SdkVersion, Audience),
            response =>
            {
                _publisherMigrationAuthToken = response.token;
                _persistencyService!.SetSecret(AppleSignInServiceConsts.KeyPersistentPublisherMigrationAuthToken, response.token, flush: false);
                sendRequest();
            },
            _ => errorCallback?.Invoke(),
            skipValidation: true);
    }

    /// <summary>
    /// Reads the stored token, and returns whether it is readable and has not expired. Does not check its signature, because the backend
    /// does that.
    /// </summary>
    private bool IsPublisherMigrationAuthTokenValid()
    {
        const string Key = AppleSignInServiceConsts.KeyPersistentPublisherMigrationAuthToken;
        _publisherMigrationAuthToken = _persistencyService!.HasKey(Key) ? _persistencyService.GetString(Key, null) : null;

        // A JSON Web Token consists of a header, a payload and a signature.
        var tokenParts = _publisherMigrationAuthToken?.Split('.') ?? [];
        if (tokenParts.Length != 3)
        {
            return false;
        }

        var json = DecodePayload(tokenParts[1]);
        var claims = json == null ? null : ReadClaims(json);
        return claims != null && DateTimeUtils.GetCurrentEpochSeconds() < claims.Exp;
    }

    private string? DecodePayload(string payload)
    {
        try
        {
            return Encoding.UTF8.GetString(Convert.FromBase64String(payload));
        }
        catch (FormatException e)
        {
            logger.Error("An exception occurred while converting the JwtPayload from Publisher Migration Token API", e);
            return null;
        }
    }

    private JwtPayload? ReadClaims(string json)
    {
        try
        {
            return RecordJson.Read<JwtPayload>(json);
        }
        catch (JsonFormatException e)
        {
            logger.Error("An exception occurred while deserializing the JwtPayload from Publisher Migration Token API", e);
            return null;
        }
    }
}
