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

/// <summary>Messages of one kind, as the owner of the device finds them in its settings.</summary>
public sealed record NotificationChannel(string Id, string Name, string Description);

/// <summary>Shows messages of programs that may not be running. Main thread only.</summary>
public interface INotificationCentre
{
    /// <summary>Raised when a message has come due while the program runs, in one of its frames.</summary>
    event Action<Notification>? Received;

    /// <summary>What is still to be shown.</summary>
    IReadOnlyCollection<Notification> Scheduled { get; }

    /// <summary>The message by which the player last came into the program, if any.</summary>
    Notification? Answered { get; }

    /// <summary>Tells how messages may draw attention, and on which channel they come.</summary>
    void Initialize(NotificationPresentation presentation, NotificationChannel channel);

    /// <summary>Asks the owner whether messages may be shown. What is known is answered at once, anything else in a later frame.</summary>
    PermissionRequest RequestPermission();

    /// <summary>Plans a message under a number that is free, which it answers.</summary>
    int Send(Notification notification, string channelId);

    /// <summary>Plans a message in place of any other one with that number.</summary>
    void Send(Notification notification, string channelId, int id);

    void CancelScheduled();

    /// <summary>Removes what is on the screen now.</summary>
    void RemoveShown();
}
