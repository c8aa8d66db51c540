using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Core.NotificationAuthorization;

/// <summary>Manages the permission and the device token for push notifications. Must be used on the main thread.</summary>
public abstract class BaseNotificationAuthorization
{
    private const string DeviceTokenKey = "key_device_token";
    private const string RegisteredKey = "key_push_device_registered";
    private static BaseNotificationAuthorization? _instance;

    static BaseNotificationAuthorization() => StaticState.OnReset(static () => _instance = null);

    protected BaseNotificationAuthorization() => Log = Logger.Factory.Create(GetType());

    public static BaseNotificationAuthorization Instance => _instance ??= NotificationAuthorizationFactory.Create();

    public bool IsInitialized { get; protected set; }

    protected Logger Log { get; }

    protected IPersistencyService? Storage { get; set; }

    /// <summary>Returns the stored token, or null if there is none.</summary>
    public virtual string? GetDeviceToken() => Storage?.GetString(DeviceTokenKey, null);

    public virtual byte[]? GetDeviceTokenBytes() => null;

    public virtual string? GetRefreshedToken() => null;

    public abstract void Initialize(IPersistencyService db);

    public abstract void Register();

    public virtual bool IsRegistered() => Storage?.GetBool(RegisteredKey, false) == true;

    public abstract bool IsAvailable();

    public abstract bool HasPermission();

    /// <summary>
    /// Stores the device token. It is stored encrypted and never logged, because anyone who knows it can send notifications to the device.
    /// </summary>
    protected virtual void SetDeviceToken(string? token)
    {
        Log.Info("Device token's saving: " + SecretMask.Mask);
        if (!string.IsNullOrEmpty(token))
        {
            Storage?.SetSecret(DeviceTokenKey, token, flush: false);
            Storage?.PersistData();
        }
    }
}
