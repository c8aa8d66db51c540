/*
 * Gives the game one entry point for notifications and forwards the calls to an adapter, which
 * does the actual work. Initialization chooses the adapter, creating the device's own one if none
 * is given, and initializes it immediately.
 */
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Notification;

/// <inheritdoc cref="INotificationService"/>
public class NotificationService : AbstractService, INotificationService
{
    /// <summary>
    /// Null until Initialization has run. The other members that use it, including the event, throw
    /// a NullReferenceException before that.
    /// </summary>
    private NotificationServiceInternal? _internal;

    /// <summary>
    /// Handlers are attached to the current adapter itself, so they do not move to another one if
    /// Initialization is called again.
    /// </summary>
    public event EventHandler<NotificationEventArgs>? OnLocalNotificationReceived
    {
        add => _internal!.Adapter.OnLocalNotificationReceived += value;
        remove => _internal!.Adapter.OnLocalNotificationReceived -= value;
    }

    public bool IsInitialized => _internal!.Adapter.IsInitialized;

    public bool IsAskedPermission => _internal!.Adapter.IsAskedPermission;

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public void Initialization(INotificationAdapter? adapter = null)
    {
        _internal = new NotificationServiceInternal(adapter ?? new MobileNotificationAdapter());
        _internal.Adapter.Initialization();
    }

    public void AskPermission(Action? completer = null) => _internal!.Adapter.AskPermission(completer);

    public void Schedule(INotificationBuilder builder) => _internal!.Adapter.Schedule(builder);

    public void CancelAllNotification() => _internal!.Adapter.CancelAllNotification();

    public void CancelAllSchedule() => _internal!.Adapter.CancelAllSchedule();

    public MobileNotificationBuilder? GetLastRespondedNotification() => _internal!.Adapter.GetLastRespondedNotification();
}
