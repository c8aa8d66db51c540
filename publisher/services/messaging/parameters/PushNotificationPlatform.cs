namespace Quenza.Qdk.Services.Messaging;

/// <summary>The service that delivers push notifications to a device.</summary>
public enum PushNotificationPlatform
{
    Unknown = 0,
    Adm = 1,
    Apns = 2,
    ApnsSandbox = 3,
    Gcm = 4,
}
