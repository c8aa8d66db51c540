using Outside;
using Outside.Phone;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Core.NotificationAuthorization;

/// <summary>
/// Manages the permission and the device token for push notifications on Android phones. Google's services deliver these notifications.
/// </summary>
public class NotificationAuthorization : BaseNotificationAuthorization
{
    private const string PermissionAskedKey = "key_push_permission_asked";

    // The services are missing, disabled, invalid or unreachable. With other codes, such as "update required", notifications still arrive.
    private static readonly int[] UnavailableStatusCodes = [1, 3, 9, 16];

    private byte[]? _deviceTokenBytes;

    public override void Initialize(IPersistencyService db)
    {
        ArgumentNullException.ThrowIfNull(db);
        Storage = db;
        if (DidAskForPermission() && !IsRegistered())
        {
            Log.Debug("Permission is prompted to user but device is not yet registered. Registering device...");
            Register();
        }

        IsInitialized = true;
    }

    /// <summary>
    /// Does not register the device, because Android devices need only a token. Logs a message if notifications cannot be used yet.
    /// </summary>
    public override void Register()
    {
        if (!IsAvailable())
        {
            Log.Info("NotificationAuthorization is not available yet.");
        }
        else if (Storage == null)
        {
            Log.Info("IPersistencyService is null. We can't register");
        }
    }

    public override bool IsAvailable()
    {
        try
        {
            var activity = PlatformServices.Java.GetClass("com.nexo.player.NexoPlayer").GetStatic<JavaObject>("currentActivity");
            var availability = GetJavaInstance("com.google.android.gms.common.GoogleApiAvailability")!;
            var statusCode = availability.Call<int>("isGooglePlayServicesAvailable", activity);
            return !UnavailableStatusCodes.Contains(statusCode);
        }
        catch (Exception e)
        {
            Log.Error("Error occured while checking google play services availability", e);
            return false;
        }
    }

    public override bool HasPermission() => true;

    /// <summary>Returns the stored token, or requests a new one if there is none.</summary>
    public override string? GetDeviceToken()
    {
        var storedToken = base.GetDeviceToken();
        return string.IsNullOrEmpty(storedToken) ? GetAndroidToken(shouldNewToken: false) : storedToken;
    }

    public override string? GetRefreshedToken()
    {
        Log.Debug("Refreshing token");
        return GetAndroidToken(shouldNewToken: true);
    }

    /// <summary>Returns the bytes of the token, which must consist of hexadecimal digits.</summary>
    public override byte[]? GetDeviceTokenBytes()
    {
        if (_deviceTokenBytes == null && IsInitialized && GetDeviceToken() is { Length: > 0 } token)
        {
            _deviceTokenBytes = HexToByteArray(token);
        }

        return _deviceTokenBytes;
    }

    public void SetDeviceTokenBytes(byte[]? bytes) => _deviceTokenBytes = bytes;

    public bool DidAskForPermission() => Storage?.GetBool(PermissionAskedKey, false) == true;

    /// <summary>
    /// Returns the device token. If none is stored or <paramref name="shouldNewToken"/> is set, first replaces the stored token with the
    /// current one from Google's services.
    /// </summary>
    /// <remarks>If Google's services provide no token, returns the stored one.</remarks>
    public string? GetAndroidToken(bool shouldNewToken)
    {
        var storedToken = base.GetDeviceToken();
        var newToken = FetchToken();
        if (newToken == null || newToken == storedToken)
        {
            return storedToken;
        }

        var canReplaceToken = shouldNewToken || string.IsNullOrEmpty(storedToken);
        if (!canReplaceToken)
        {
            return storedToken;
        }

        Log.Debug("Registering a new token :" + Nexo.SecretMask.Mask);
        SetDeviceToken(newToken);
        _deviceTokenBytes = null;
        return newToken;
    }

    /// <summary>Converts hexadecimal digits to bytes. Returns null if the number of digits is odd.</summary>
    public byte[]? HexToByteArray(string hex)
    {
        if (hex.Length % 2 == 0)
        {
            return Convert.FromHexString(hex);
        }

        Log.Error("Hex string should be even.");
        return null;
    }

    private static JavaObject? GetJavaInstance(string className) =>
        PlatformServices.Java.GetClass(className).CallStatic<JavaObject>("getInstance");

    private string? FetchToken()
    {
        JavaObject? firebase;
        try
        {
            firebase = GetJavaInstance("com.google.firebase.iid.FirebaseInstanceId");
        }
        catch (Exception e)
        {
            Log.Error("Error occured while checking instantiating FirebaseInstanceId", e);
            return null;
        }

        try
        {
            return firebase?.Call<string>("getToken");
        }
        catch (Exception e)
        {
            Log.Error("Error occured while getting token from FirebaseInstanceId", e);
            return null;
        }
    }
}
