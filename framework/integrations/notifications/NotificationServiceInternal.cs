namespace Vrelworks.Framework.Services.Notification;

/// <summary>Holds the adapter of the platform.</summary>
internal sealed class NotificationServiceInternal(INotificationAdapter adapter)
{
    public INotificationAdapter Adapter => adapter;
}
