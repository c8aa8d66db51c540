namespace Outside.Notifications;

/// <summary>A short message that the device shows at a given time.</summary>
/// <param name="ShownAt">When to show the notification. A time without a time zone is local.</param>
public sealed record Notification(string Title, string Text, DateTime ShownAt)
{
    /// <summary>The number that identifies the notification on this device.</summary>
    public int Id { get; init; }

    public string LargeIcon { get; init; } = "";

    public string SmallIcon { get; init; } = "";

    /// <summary>The key of a group of notifications that are displayed together.</summary>
    public string Group { get; init; } = "";

    /// <summary>The text by which the notifications of a group are sorted.</summary>
    public string SortKey { get; init; } = "";

    /// <summary>Whether the notification disappears when the player opens it.</summary>
    public bool AutoCancel { get; init; } = true;

    /// <summary>Whether the notification is shown even while the player is using the program.</summary>
    public bool ShowsInForeground { get; init; }

    /// <summary>The data that the program receives when the player opens the notification.</summary>
    public string Data { get; init; } = "";
}
