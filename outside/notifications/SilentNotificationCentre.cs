namespace Outside.Notifications;

/// <summary>A desktop does not disturb the player; it only remembers what it was asked to show.</summary>
public sealed class SilentNotificationCentre : INotificationCentre
{
    private readonly Dictionary<int, Notification> _scheduled = [];

    public IReadOnlyCollection<Notification> Scheduled => _scheduled.Values;

    public Notification? Answered => null;

    public void Schedule(Notification notification) => _scheduled[notification.Id] = notification;

    public void CancelScheduled() => _scheduled.Clear();

    public void RemoveShown()
    {
    }
}
