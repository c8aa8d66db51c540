using Nexo;

namespace Outside.Notifications;

/// <summary>Shows notifications on the desktop while the program is running.</summary>
/// <remarks>
/// Notifications that were due while the program was closed are marked as shown, as if the player had not looked at their phone.
/// </remarks>
public sealed class DesktopNotificationCentre : INotificationCentre, IDisposable
{
    /// <summary>The maximum time until the next check for notifications that are due.</summary>
    /// <remarks>
    /// A single long timer would be late, because timers stop while the computer sleeps and ignore changes to the system clock.
    /// </remarks>
    private static readonly TimeSpan MaximumWait = TimeSpan.FromMinutes(1);

    private readonly Lock _lock = new();
    private readonly Dictionary<string, NotificationChannel> _channels = [];
    private NotificationPlan? _plan;
    private NotificationPresentation _presentation;
    private ITimer? _timer;
    private bool _isAllowed;

    public event Action<Notification>? Received;

    public IReadOnlyCollection<Notification> Scheduled => GetNotifications(static plan => plan.Scheduled);

    /// <summary>The notifications that have been shown and that the player has neither opened nor removed.</summary>
    public IReadOnlyCollection<Notification> Shown => GetNotifications(static plan => plan.Shown);

    public Notification? LastOpened { get; private set; }

    public void Initialize(NotificationPresentation presentation, NotificationChannel channel)
    {
        _presentation = presentation;
        _channels[channel.Id] = channel;
        _isAllowed = Permissions.IsGranted(Permissions.PostNotifications);
        lock (_lock)
        {
            if (_plan == null)
            {
                _plan = NotificationPlan.Open(Path.Combine(Application.DataFolder, "reminders.json"));

                // These notifications were due while the program was closed.
                _plan.MarkDueAsShown(Clock.UtcNow);
                ResetTimer(_plan);
            }
        }
    }

    public PermissionRequest RequestPermission() => PermissionRequest.Start(Permissions.PostNotifications);

    public int Send(Notification notification, string channelId)
    {
        var freeId = 1;
        lock (_lock)
        {
            while (_plan != null && (_plan.Scheduled.ContainsKey(freeId) || _plan.Shown.ContainsKey(freeId)))
            {
                freeId++;
            }
        }

        Send(notification, channelId, freeId);
        return freeId;
    }

    public void Send(Notification notification, string channelId, int id)
    {
        if (!_channels.ContainsKey(channelId))
        {
            EngineConsole.LogWarning($"The notification {id} is not shown, because the channel '{channelId}' does not exist.");
            return;
        }

        _isAllowed = Permissions.IsGranted(Permissions.PostNotifications);
        UpdatePlan(plan => plan.Scheduled[id] = notification with { Id = id });
    }

    public void CancelScheduled() => UpdatePlan(static plan => plan.Scheduled.Clear());

    public void RemoveShown() => UpdatePlan(static plan => plan.Shown.Clear());

    /// <summary>Records that the player has opened the program through a notification. Must be called on the main thread.</summary>
    public void OnOpened(Notification notification)
    {
        LastOpened = notification;
        if (notification.AutoCancel)
        {
            UpdatePlan(plan => plan.Shown.Remove(notification.Id));
        }
    }

    /// <summary>Stops the timer, so that no more notifications are shown.</summary>
    public void Dispose()
    {
        lock (_lock)
        {
            _plan = null;
            _timer?.Dispose();
        }
    }

    private Notification[] GetNotifications(Func<NotificationPlan, IReadOnlyDictionary<int, Notification>> selectNotifications)
    {
        lock (_lock)
        {
            return _plan == null ? [] : [.. selectNotifications(_plan).Values];
        }
    }

    private void UpdatePlan(Action<NotificationPlan> update)
    {
        lock (_lock)
        {
            if (_plan is not { } plan)
            {
                return;
            }

            var wasEmpty = IsEmpty(plan);
            update(plan);
            var isUnchanged = wasEmpty && IsEmpty(plan);
            if (isUnchanged)
            {
                return;
            }

            plan.Save();
            ResetTimer(plan);
        }
    }

    private static bool IsEmpty(NotificationPlan plan) => plan.Scheduled.Count == 0 && plan.Shown.Count == 0;

    private void ResetTimer(NotificationPlan plan)
    {
        if (plan.Scheduled.Count == 0)
        {
            _timer?.Change(Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
            return;
        }

        var nextDue = plan.Scheduled.Values.Min(static notification => notification.ShownAt.ToUniversalTime());
        var waitingTime = nextDue - Clock.UtcNow;
        if (waitingTime < TimeSpan.Zero)
        {
            waitingTime = TimeSpan.Zero;
        }
        else if (waitingTime > MaximumWait)
        {
            waitingTime = MaximumWait;
        }

        // If the timer fires before a notification is due, ShowDueNotifications starts it again.
        _timer ??= Clock.Source.CreateTimer(_ => ShowDueNotifications(), state: null, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        _timer.Change(waitingTime, Timeout.InfiniteTimeSpan);
    }

    /// <summary>Shows the notifications that are due. Called on a background thread by the timer.</summary>
    private void ShowDueNotifications()
    {
        List<Notification> due;
        lock (_lock)
        {
            if (_plan == null || !GameLoop.IsPlaying)
            {
                return;
            }

            due = _plan.MarkDueAsShown(Clock.UtcNow);
            if (due.Count > 0)
            {
                _plan.Save();
            }

            ResetTimer(_plan);
        }

        foreach (var notification in due)
        {
            if (IsDisplayed(notification))
            {
                GameLoop.Host.ShowNotification(notification.Title, notification.Text, () => OnOpened(notification));
            }

            MainThread.Post(() => Received?.Invoke(notification));
        }
    }

    private bool IsDisplayed(Notification notification)
    {
        var isAllowed = _isAllowed && _presentation.HasFlag(NotificationPresentation.Alert);
        return isAllowed && (notification.ShowsInForeground || GameLoop.IsWindowHidden);
    }
}
