/*
 * Carries a received notification from the adapter to the event's subscribers.
 */
namespace Vrelworks.Framework.Services.Notification;

public class NotificationEventArgs(Outside.Notifications.Notification notification) : EventArgs
{
    public Outside.Notifications.Notification Notification => notification;
}
