namespace Vrelworks.Framework.Services.Notification;

/// <summary>The way to the notifications of one platform; its operations are those of <see cref="INotificationService"/>.</summary>
public interface INotificationAdapter
{
    event EventHandler<NotificationEventArgs>? OnLocalNotificationReceived;

    bool IsInitialized { get; }

    bool IsAskedPermission { get; }

    void Initialization();

    void AskPermission(Action? completer = null);

    void Schedule(INotificationBuilder builder);

    void CancelAllNotification();

    void CancelAllSchedule();

    MobileNotificationBuilder? GetLastRespondedNotification();
}
