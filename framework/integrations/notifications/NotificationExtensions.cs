namespace Vrelworks.Framework.Services.Notification;

/// <summary>How much a channel of notifications may disturb.</summary>
public enum ChannelImportance
{
    None = 0,
    Low = 2,
    Default = 3,
    High = 4,
}

/// <summary>What only Android knows. A notification always comes on the channel of the adapter.</summary>
public class AndroidNotificationExtension
{
    public string? LargeIcon { get; set; }

    public string? SmallIcon { get; set; }

    public string? SortKey { get; set; }

    /// <summary>Whether it goes when it is tapped.</summary>
    public bool AutoCancel { get; set; } = true;

    public string? GroupId { get; set; }

    public string? GroupName { get; set; }

    public string? ChannelId { get; set; }

    public string? ChannelName { get; set; }

    public string? ChannelDescription { get; set; }

    public string? ChannelGroupName { get; set; }

    public ChannelImportance Importance { get; set; }
}

/// <summary>What only iOS knows.</summary>
public class IOSNotificationExtension
{
    public string? SubTitle { get; set; }

    public int Badge { get; set; }

    public bool Repeats { get; set; }

    public string ThreadIdentifier { get; set; } = "thread_1";
}
