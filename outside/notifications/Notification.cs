namespace Outside.Notifications;

/// <summary>A short message that the device shows at its time.</summary>
/// <param name="ShownAt">A time without a zone is the device's.</param>
public sealed record Notification(string Title, string Text, DateTime ShownAt)
{
    /// <summary>The number that the device knows it by.</summary>
    public int Id { get; init; }

    public string LargeIcon { get; init; } = "";

    public string SmallIcon { get; init; } = "";

    /// <summary>Messages of one group are shown together.</summary>
    public string Group { get; init; } = "";

    /// <summary>Messages that are shown together stand in the order of their keys.</summary>
    public string SortKey { get; init; } = "";

    /// <summary>Whether it goes when it is answered.</summary>
    public bool AutoCancel { get; init; } = true;

    /// <summary>Whether it is shown also to somebody who is using the program.</summary>
    public bool ShowsInForeground { get; init; }

    /// <summary>Comes back to the program when the player answers.</summary>
    public string Data { get; init; } = "";
}
