namespace Outside.Notifications;

/// <summary>A short message that the device shows at its time.</summary>
/// <param name="Id">A later message of the same number replaces it.</param>
public sealed record Notification(int Id, string Title, string Text, DateTime ShownAt)
{
    public string LargeIcon { get; init; } = "";

    public string SmallIcon { get; init; } = "";

    /// <summary>Messages of one group are shown together.</summary>
    public string Group { get; init; } = "";

    /// <summary>Comes back to the program when the player answers.</summary>
    public string Data { get; init; } = "";
}

/// <summary>Shows messages of programs that may not be running.</summary>
public interface INotificationCentre
{
    /// <summary>What is still to be shown.</summary>
    IReadOnlyCollection<Notification> Scheduled { get; }

    /// <summary>The message by which the player last came into the program, if any.</summary>
    Notification? Answered { get; }

    void Schedule(Notification notification);

    void CancelScheduled();

    /// <summary>Removes what is on the screen now.</summary>
    void RemoveShown();
}
