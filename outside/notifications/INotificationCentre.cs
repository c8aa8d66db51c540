namespace Outside.Notifications;

/// <summary>A short message that the device shows at its time.</summary>
/// <param name="Id">A later message of the same number replaces it.</param>
public sealed record Notification(int Id, string Title, string Text, DateTime ShownAt)
{
    public string LargeIcon { get; init; } = "";

    public string SmallIcon { get; init; } = "";
}

/// <summary>Shows messages of programs that may not be running.</summary>
public interface INotificationCentre
{
    /// <summary>What is still to be shown.</summary>
    IReadOnlyCollection<Notification> Scheduled { get; }

    void Schedule(Notification notification);

    void CancelScheduled();

    /// <summary>Removes what is on the screen now.</summary>
    void RemoveShown();
}
