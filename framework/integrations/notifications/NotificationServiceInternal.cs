namespace Vrelworks.Framework.Services.Notification;

/// <summary>Holds the notification adapter of the platform.</summary>
internal sealed class NotificationServiceInternal(INotificationAdapter adapter)
{
    public INotificationAdapter Adapter => adapter;
}
