namespace Quenza.Qdk.Services.Messaging;

/// <summary>How the game displays a message.</summary>
public enum IamType
{
    InAppMessage = 0,
    NewsFeedItem = 1,
}

/// <summary>A message that the game displays to players.</summary>
public partial class IamMessagePayload
{
    public int Id { get; private set; }

    public IamType Type { get; private set; }

    public string Title { get; set; } = "";

    public string Content { get; private set; } = "";

    public string? ShortTitle { get; private set; }

    public string? ShortContent { get; private set; }

    /// <summary>The key that identifies the delivery of this message in tracking events.</summary>
    public string SendKey { get; private set; } = "";

    public string? CampaignId { get; private set; }

    public DateTime CreatedTime { get; private set; }

    public DateTime EndTime { get; private set; }

    public int MaxViewCount { get; private set; }

    public int CoolDownHours { get; private set; }

    public int Priority { get; private set; }

    public int? StackId { get; private set; }

    public int? Order { get; private set; }

    public bool HideMessage { get; private set; }

    public Dictionary<string, object?>? UserData { get; private set; }

    public Dictionary<string, object?>? LocalizedUserData { get; private set; }

    public IamMetadata? Metadata { get; private set; }
}
