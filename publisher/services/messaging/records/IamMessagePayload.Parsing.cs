using System.Globalization;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using JsonObject = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <content>Reads messages. Malformed messages and messages for other platforms are ignored.</content>
public partial class IamMessagePayload
{
    public static IamMessagePayload? Parse(JsonObject data, string platform)
    {
        try
        {
            return Read(data, platform);
        }
        catch (Exception e)
        {
            Log<MessagingService>.Error(e, "IAM message parsing failed");
            return null;
        }
    }

    /// <summary>Reads a time and converts it to UTC. A time without a time zone is interpreted as this device's local time.</summary>
    internal static DateTime ParseTime(string text) =>
        DateTime.Parse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeLocal | DateTimeStyles.AdjustToUniversal);

    private static IamMessagePayload? Read(JsonObject data, string platform)
    {
        // The service spells the name of the ID in two ways.
        var message = new IamMessagePayload { Id = CollectionsUtil.GetInt(data, "messageId", defaultValue: 0) };
        if (message.Id == 0)
        {
            message.Id = CollectionsUtil.GetIntOrThrow(data, "messageID");
        }

        var meta = CollectionsUtil.GetDictionaryOrThrow(data, "meta");
        var channel = CollectionsUtil.GetStringOrThrow(meta, "channel");
        if (channel is not ("iam" or "newsfeed"))
        {
            Log<MessagingService>.Error("Not a valid IAM message type {0}", channel);
            return null;
        }

        message.Type = channel == "iam" ? IamType.InAppMessage : IamType.NewsFeedItem;
        var template = CollectionsUtil.GetDictionaryOrThrow(meta, "template");
        if (!ParseAndCheckForPlatform(template, platform, message))
        {
            Log<MessagingService>.Trace("IAM Message {0} with type {1} is not for current platform {2}.", message.Id, channel, platform);
            return null;
        }

        message.ReadTemplate(template);
        message.ReadMeta(meta);
        message.CreatedTime = TimeUtil.TimestampToDateTime(CollectionsUtil.GetDouble(data, "creationTime", defaultValue: 0));
        return message;
    }

    /// <summary>Reads the options for a platform, and returns whether to show the message.</summary>
    /// <remarks>Uses the first entry that applies to the platform, even if a later entry is more specific.</remarks>
    private static bool ParseAndCheckForPlatform(JsonObject template, string platform, IamMessagePayload payload)
    {
        foreach (var (name, value) in CollectionsUtil.GetDictionaryOrDefault(template, "platform"))
        {
            if (value is JsonObject entry && (name == "all" || name == platform))
            {
                payload.Priority = CollectionsUtil.GetInt(entry, "priority", defaultValue: 0);
                payload.HideMessage = CollectionsUtil.GetBool(entry, "hide", defaultValue: false);
                return !payload.HideMessage;
            }
        }

        return false;
    }

    private static int ParseNumber(JsonObject template, string name) =>
        int.Parse(CollectionsUtil.GetStringOrThrow(template, name), NumberStyles.Integer, CultureInfo.InvariantCulture);

    private void ReadTemplate(JsonObject template)
    {
        Title = CollectionsUtil.GetStringOrThrow(template, "subject");
        Content = CollectionsUtil.GetStringOrThrow(template, "contents");
        ShortTitle = CollectionsUtil.GetString(template, "panel_title", defaultValue: null);
        ShortContent = CollectionsUtil.GetString(template, "panel_desc", defaultValue: null);
        EndTime = ParseTime(CollectionsUtil.GetStringOrThrow(template, "endtime"));
        CoolDownHours = ParseNumber(template, "cooldown");
        MaxViewCount = ParseNumber(template, "max_view_count");
    }

    private void ReadMeta(JsonObject meta)
    {
        SendKey = CollectionsUtil.GetStringOrThrow(meta, "sendkey");
        CampaignId = CollectionsUtil.GetString(meta, "campaign", defaultValue: null);
        var stack = CollectionsUtil.GetDictionaryOrDefault(meta, "stack");
        StackId = CollectionsUtil.GetNullableInt(stack, "id", defaultValue: null);
        Order = CollectionsUtil.GetNullableInt(stack, "order", defaultValue: null);
        UserData = CollectionsUtil.GetDictionary(meta, "vars", defaultValue: null);
        LocalizedUserData = CollectionsUtil.GetDictionary(meta, "loc_vars", defaultValue: null);

        var status = CollectionsUtil.GetDictionary(meta, "read_status", defaultValue: null);
        if (status != null)
        {
            var lastRead = CollectionsUtil.GetString(status, "lastread", defaultValue: null);
            Metadata = new IamMetadata(
                CollectionsUtil.GetInt(status, "count", defaultValue: 0), lastRead == null ? null : ParseTime(lastRead));
        }
    }
}
