namespace Vrelworks.Framework.Services.Notification;

/// <summary>The extent to which a channel's notifications may interrupt the player.</summary>
public enum ChannelImportance
{
    None = 0,
    Low = 2,
    Default = 3,
    High = 4,
}

/// <summary>Options that only Android supports. The adapter's channel is always used, regardless of the channel that is set here.</summary>
public class AndroidNotificationExtension
{
    public string? LargeIcon { get; set; }

    public string? SmallIcon { get; set; }

    public string? SortKey { get; set; }

    /// <summary>Whether the notification disappears when the player taps it.</summary>
    public bool AutoCancel { get; set; } = true;

    public string? GroupId { get; set; }

    public string? GroupName { get; set; }

    public string? ChannelId { get; set; }

    public string? ChannelName { get; set; }

    public string? ChannelDescription { get; set; }

    public string? ChannelGroupName { get; set; }

    public ChannelImportance Importance { get; set; }
}

/// <summary>Options that only iOS supports.</summary>
public class IOSNotificationExtension
{
    public string? SubTitle { get; set; }

    public int Badge { get; set; }

    public bool Repeats { get; set; }

    public string ThreadIdentifier { get; set; } = "thread_1";
}
