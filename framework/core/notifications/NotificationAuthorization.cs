using Outside;
using Outside.Phone;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Core.NotificationAuthorization;

/// <summary>Messages to an Android phone, which Google's services bring.</summary>
public class NotificationAuthorization : BaseNotificationAuthorization
{
    private const string PermissionAskedKey = "key_push_permission_asked";

    // Missing, switched off, broken, out of reach. All others, such as one that wants an update, still bring messages.
    private static readonly int[] Unavailable = [1, 3, 9, 16];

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

    /// <summary>Says what is in the way; an Android device needs no more than its token.</summary>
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
            return !Unavailable.Contains(InstanceOf("com.google.android.gms.common.GoogleApiAvailability")!.Call<int>("isGooglePlayServicesAvailable", activity));
        }
        catch (Exception e)
        {
            Log.Error("Error occured while checking google play services availability", e);
            return false;
        }
    }

    public override bool HasPermission() => true;

    /// <summary>The stored token; the first time, a new one.</summary>
    public override string? GetDeviceToken() => base.GetDeviceToken() is { Length: > 0 } stored ? stored : GetAndroidToken(false);

    public override string? GetRefreshedToken()
    {
        Log.Debug("Refreshing token");
        return GetAndroidToken(true);
    }

    /// <summary>The bytes that a token of hexadecimal digits stands for.</summary>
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

    /// <summary>The token of Google's services; the stored one where they have none.</summary>
    /// <param name="shouldNewToken">Takes a new token also in place of a stored one.</param>
    public string? GetAndroidToken(bool shouldNewToken)
    {
        var stored = base.GetDeviceToken();
        if (FetchToken() is not { } fresh || fresh == stored || !(shouldNewToken || string.IsNullOrEmpty(stored)))
        {
            return stored;
        }

        Log.Debug("Registering a new token :" + Nexo.SecretMask.Mask);
        SetDeviceToken(fresh);
        _deviceTokenBytes = null;
        return fresh;
    }

    /// <summary>The bytes of a text with two hexadecimal digits for each; none when the last one lacks a digit.</summary>
    public byte[]? HexToByteArray(string hex)
    {
        if (hex.Length % 2 == 0)
        {
            return Convert.FromHexString(hex);
        }

        Log.Error("Hex string should be even.");
        return null;
    }

    private static JavaObject? InstanceOf(string type) => PlatformServices.Java.GetClass(type).CallStatic<JavaObject>("getInstance");

    private string? FetchToken()
    {
        JavaObject? firebase;
        try
        {
            firebase = InstanceOf("com.google.firebase.iid.FirebaseInstanceId");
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
