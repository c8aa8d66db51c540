using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Notification;

/// <summary>Notifications that the device shows at a later time.</summary>
public interface INotificationService : IService
{
    /// <param name="adapter">The way to the device; its own one when left out.</param>
    void Initialization(INotificationAdapter? adapter = null);

    void Schedule(MobileNotificationBuilder builder);

    /// <summary>Removes what is shown now.</summary>
    void CancelAllNotification();

    void CancelAllSchedule();
}

public interface INotificationAdapter
{
    void Schedule(MobileNotificationBuilder builder);

    void CancelAllNotification();

    void CancelAllSchedule();
}
