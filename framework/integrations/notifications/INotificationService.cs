using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Notification;

/// <summary>Schedules notifications that the device shows later. Call <see cref="Initialization"/> before anything else.</summary>
public interface INotificationService : IService
{
    /// <summary>Raised when a notification becomes due while the game is running.</summary>
    event EventHandler<NotificationEventArgs>? OnLocalNotificationReceived;

    bool IsInitialized { get; }

    /// <summary>
    /// Whether the player has allowed notifications, in this run or an earlier one. Despite the name, false if they were asked and refused.
    /// </summary>
    bool IsAskedPermission { get; }

    /// <param name="adapter">The adapter to use, or null for the device's own notifications.</param>
    void Initialization(INotificationAdapter? adapter = null);

    /// <param name="completer">Called when the player has responded, whether or not they allow notifications.</param>
    void AskPermission(Action? completer = null);

    /// <summary>Schedules a notification. If the player has not allowed notifications yet, they are asked first.</summary>
    void Schedule(INotificationBuilder builder);

    /// <summary>Removes all notifications that are currently shown.</summary>
    void CancelAllNotification();

    /// <summary>Cancels all notifications that have not been shown yet.</summary>
    void CancelAllSchedule();

    /// <summary>Returns the notification that the player last tapped to open the game, or null if there is none.</summary>
    MobileNotificationBuilder? GetLastRespondedNotification();
}
