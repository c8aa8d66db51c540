/*
 * Tracks one step in the life of a campaign message, from scheduling to a click. Action and
 * SourceChannel become texts by list position, and the campaign, template and instance identifiers
 * go into the payload's override fields.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records what happened to a marketing campaign notification.</summary>
public class QTrackMessagingNotificationScheduled() : QTrackRecord<QTrackMessage>(new("message.messaging_notification_scheduled", "1.0.0"))
{
    public enum EAction
    {
        Sent = 0,
        Failed = 1,
        Received = 2,
        Opened = 3,
        Clicked = 4,
        /// <summary>
        /// Last in number though it comes first in time, so the values don't give the order of
        /// events.
        /// </summary>
        Scheduled = 5,
    }

    public enum ESourceChannel
    {
        Pn = 0,
        Email = 1,
        A2u = 2,
        Sms = 3,
        Facebook = 4,
        Twitter = 5,
        Feed = 6,
    }

    /// <summary>
    /// Stored in Status, whereas QTrackFriendList puts its action in OverrideFamily, which holds
    /// the template here.
    /// </summary>
    public EAction Action { set => Data.Status = GetEnumText((int)value, "sent", "failed", "received", "opened", "clicked", "scheduled"); }

    public string? CampaignIdAndName { set => Data.OverrideClass = value; }

    public long? FromPlayerId { set => Data.FromPlayerId = value; }

    public string? InstanceId { set => Data.OverrideGenus = value; }

    public ESourceChannel SourceChannel
    {
        set => Data.Channel = GetEnumText(
            (int)value,
            "pn", "email", "a2u", "sms", "facebook", "twitter", "feed");
    }

    public string? TemplateIdAndName { set => Data.OverrideFamily = value; }
}
