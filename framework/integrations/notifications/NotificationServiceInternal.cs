namespace Vrelworks.Framework.Services.Notification;

/// <summary>Contains the notification adapter for the current platform.</summary>
internal sealed class NotificationServiceInternal(INotificationAdapter adapter)
{
    public INotificationAdapter Adapter => adapter;
}
