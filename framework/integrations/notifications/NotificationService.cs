using Outside;
using Outside.Notifications;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Notification;

public class NotificationService : AbstractService, INotificationService
{
    private INotificationAdapter? _adapter;

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public void Initialization(INotificationAdapter? adapter = null) => _adapter = adapter ?? new MobileNotificationAdapter(Surroundings.Notifications);

    public void Schedule(MobileNotificationBuilder builder) => _adapter!.Schedule(builder);

    public void CancelAllNotification() => _adapter!.CancelAllNotification();

    public void CancelAllSchedule() => _adapter!.CancelAllSchedule();
}

/// <summary>Hands notifications to the device.</summary>
public class MobileNotificationAdapter(INotificationCentre centre) : INotificationAdapter
{
    public void Schedule(MobileNotificationBuilder builder) =>
        centre.Schedule(new Outside.Notifications.Notification(builder.Id, builder.Title ?? "", builder.Text ?? "", builder.FireTime)
        {
            LargeIcon = builder.AndroidNotificationExtension?.LargeIcon ?? "",
            SmallIcon = builder.AndroidNotificationExtension?.SmallIcon ?? "",
            Data = builder.Identifier ?? "",
        });

    public void CancelAllNotification() => centre.RemoveShown();

    public void CancelAllSchedule() => centre.CancelScheduled();
}
