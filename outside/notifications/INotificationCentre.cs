namespace Outside.Notifications;

[Flags]
public enum NotificationPresentation
{
    None = 0,
    Alert = 1,
    Badge = 2,
    Sound = 4,
    Vibrate = 8,
}

public enum PermissionStatus
{
    Pending = 0,
    Granted = 1,
    Denied = 2,
}

/// <summary>A category of notifications, which the owner of the device can configure separately.</summary>
public sealed record NotificationChannel(string Id, string Name, string Description);

/// <summary>Schedules and shows notifications, even while the program is not running. Must be called on the main thread.</summary>
public interface INotificationCentre
{
    /// <summary>Raised on the main thread when a notification is due while the program is running.</summary>
    event Action<Notification>? Received;

    /// <summary>The notifications that have not been shown yet.</summary>
    IReadOnlyCollection<Notification> Scheduled { get; }

    /// <summary>The notification through which the player last opened the program, or null.</summary>
    Notification? LastOpened { get; }

    /// <summary>Sets how notifications may attract attention, such as with a sound, and creates the given channel.</summary>
    void Initialize(NotificationPresentation presentation, NotificationChannel channel);

    /// <summary>Requests permission to show notifications. If the player has decided before, the result is available immediately.</summary>
    PermissionRequest RequestPermission();

    /// <summary>Schedules a notification and returns its new ID.</summary>
    int Send(Notification notification, string channelId);

    /// <summary>Schedules a notification. It replaces any other notification with the same ID.</summary>
    void Send(Notification notification, string channelId, int id);

    void CancelScheduled();

    /// <summary>Removes all displayed notifications.</summary>
    void RemoveShown();
}
