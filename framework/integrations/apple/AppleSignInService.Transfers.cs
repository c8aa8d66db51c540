using System.Text;
using Nexo;
using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <content>
/// Retrieves the player's new Apple identifiers after the transfer of the game to another publisher. The authentication token for these requests
/// is stored across restarts.
/// </content>
public partial class AppleSignInService
{
    private PublisherMigrationServiceAdapter? _migrationAdapter;
    private string? _publisherMigrationAuthToken;

    private static string SdkVersion => Facebook.SocialNetworkServicesConsts.SdkVersion;

    public void GetSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback) => CallWithAuthToken(
        () => _migrationAdapter!.GetSIWATransfersForUser(
            new GetSIWATransfersRequest(_userService!.GetUserId(), SdkVersion, AppleSignInServiceConsts.Config.PublisherMigrationAud)
            {
                AuthToken = _publisherMigrationAuthToken,
            },
            response => successCallback?.Invoke(new SIWATransferEventArgs(response.transfers ?? [])),
            _ => errorCallback?.Invoke()),
        errorCallback);

    public void CompleteSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback) => CallWithAuthToken(
        () => _migrationAdapter!.CompleteSIWATransfersForUser(
            new CompleteSIWATransfersRequest(_userService!.GetUserId(), SdkVersion, AppleSignInServiceConsts.Config.PublisherMigrationAud)
            {
                AuthToken = _publisherMigrationAuthToken,
            },
            response => successCallback?.Invoke(new SIWATransferEventArgs(response.transfers ?? [])),
            _ => errorCallback?.Invoke()),
        errorCallback);

    private void CallWithAuthToken(Action call, Action? errorCallback)
    {
        if (IsPublisherMigrationAuthTokenValid())
        {
            call();
            return;
        }

        _migrationAdapter!.Authenticate(
            new AuthenticateRequest(_userService!.GetUserId(), SdkVersion, AppleSignInServiceConsts.Config.PublisherMigrationAud),
            response =>
            {
                _publisherMigrationAuthToken = response.token;
                _persistencyService!.SetSecret(AppleSignInServiceConsts.KeyPersistentPublisherMigrationAuthToken, response.token, false);
                call();
            },
            _ => errorCallback?.Invoke(),
            skipValidation: true);
    }

    /// <summary>Whether the stored token is readable and has not expired. Its signature is not checked here, because the backend does that.</summary>
    private bool IsPublisherMigrationAuthTokenValid()
    {
        const string Key = AppleSignInServiceConsts.KeyPersistentPublisherMigrationAuthToken;
        _publisherMigrationAuthToken = _persistencyService!.HasKey(Key) ? _persistencyService.GetString(Key, null) : null;
        return _publisherMigrationAuthToken?.Split('.') is [_, var payload, _]
            && DecodePayload(payload) is { } json
            && ReadClaims(json) is { } claims
            && DateTimeUtils.GetCurrentEpochSeconds() < claims.Exp;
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
