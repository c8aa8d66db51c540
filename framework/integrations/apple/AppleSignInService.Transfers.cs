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
    private PublisherMigrationServiceAdapter? _adapter;
    private string? _publisherMigrationAuthToken;

    private static string SdkVersion => Facebook.SocialNetworkServicesConsts.SdkVersion;

    public void GetSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback) => WithToken(
        () => _adapter!.GetSIWATransfersForUser(
            new GetSIWATransfersRequest(_userService!.GetUserId(), SdkVersion, AppleSignInServiceConsts.Config.PublisherMigrationAud)
            {
                AuthToken = _publisherMigrationAuthToken,
            },
            response => successCallback?.Invoke(new SIWATransferEventArgs(response.transfers ?? [])),
            _ => errorCallback?.Invoke()),
        errorCallback);

    public void CompleteSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback) => WithToken(
        () => _adapter!.CompleteSIWATransfersForUser(
            new CompleteSIWATransfersRequest(_userService!.GetUserId(), SdkVersion, AppleSignInServiceConsts.Config.PublisherMigrationAud)
            {
                AuthToken = _publisherMigrationAuthToken,
            },
            response => successCallback?.Invoke(new SIWATransferEventArgs(response.transfers ?? [])),
            _ => errorCallback?.Invoke()),
        errorCallback);

    private void WithToken(Action call, Action? errorCallback)
    {
        if (IsPublisherMigrationAuthTokenValid())
        {
            call();
            return;
        }

        _adapter!.Authenticate(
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
            && Decode(payload) is { } json
            && Read(json) is { } claims
            && DateTimeUtils.GetCurrentEpochSeconds() < claims.Exp;
    }

    private string? Decode(string payload)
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

    private JwtPayload? Read(string json)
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
