namespace Vrelworks.Framework.Services.Notification;

/// <summary>Collects the properties of a notification and creates it.</summary>
public interface INotificationBuilder
{
    /// <summary>A value by which the game recognises the notification after the player has tapped it.</summary>
    /// <remarks>See <see cref="INotificationService.GetLastRespondedNotification"/>.</remarks>
    string? Identifier { get; }

    /// <summary>
    /// The ID of the notification, which replaces any earlier notification with the same ID. If it is -1, the device chooses a free ID.
    /// </summary>
    int Id { get; }

    string? Title { get; }

    string? Text { get; }

    string? Category { get; }

    /// <summary>A delay that is added to <see cref="FireTime"/>.</summary>
    TimeSpan Delay { get; }

    /// <summary>When the notification is shown. A time without a time zone is in the device's time zone.</summary>
    DateTime FireTime { get; }

    /// <summary>Whether the notification is also shown while the player is using the game.</summary>
    bool ShowInForeground { get; }

    AndroidNotificationExtension? AndroidNotificationExtension { get; }

    IOSNotificationExtension? IOSNotificationExtension { get; }

    /// <summary>Creates the notification for the device.</summary>
    Outside.Notifications.Notification Build();
}
