namespace Vrelworks.Framework.Services.Notification;

/// <summary>Provides the notifications of one platform. The members are described in <see cref="INotificationService"/>.</summary>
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
