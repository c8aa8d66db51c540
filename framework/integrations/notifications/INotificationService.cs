using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Notification;

/// <summary>Notifications that the device shows at a later time. Everything else follows the initialisation.</summary>
public interface INotificationService : IService
{
    /// <summary>Raised when one comes while the game runs.</summary>
    event EventHandler<NotificationEventArgs>? OnLocalNotificationReceived;

    bool IsInitialized { get; }

    /// <summary>Whether the player has allowed them, now or in an earlier run.</summary>
    bool IsAskedPermission { get; }

    /// <param name="adapter">The way to the device; its own one when left out.</param>
    void Initialization(INotificationAdapter? adapter = null);

    /// <param name="completer">Called when the player has answered, whatever the answer.</param>
    void AskPermission(Action? completer = null);

    /// <summary>Plans a notification, and asks for the permission first where that is needed.</summary>
    void Schedule(INotificationBuilder builder);

    /// <summary>Removes what is shown now.</summary>
    void CancelAllNotification();

    /// <summary>Takes back what is still to be shown.</summary>
    void CancelAllSchedule();

    /// <summary>The notification by which the player last came into the game, if any.</summary>
    MobileNotificationBuilder? GetLastRespondedNotification();
}
