using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using JsonObject = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>
/// Reads responses from the messaging service. Methods that do not return a result throw an exception if a required value is missing.
/// </summary>
public static partial class MessagingUtil
{
    public static EmailContact ParseGetEmailContactResponse(JsonObject response)
    {
        var data = GetData(response);
        return new EmailContact(
            new Qid(CollectionsUtil.GetLongOrThrow(data, "qid")),
            CollectionsUtil.GetStringOrThrow(data, "email"),
            CollectionsUtil.GetStringOrThrow(data, "locale"));
    }

    public static GetEmailVerificationStatusResponse ParseEmailVerificationStatus(JsonObject response)
    {
        var data = GetData(response);
        return new GetEmailVerificationStatusResponse(
            CollectionsUtil.GetBoolOrThrow(data, "verified"),
            CollectionsUtil.GetStringOrThrow(data, "email"),
            CollectionsUtil.GetBoolOrThrow(data, "verification_in_progress"),
            CollectionsUtil.GetString(data, "new_email", defaultValue: null));
    }

    public static GetCampaignStatusResponse ParseCampaignStatus(JsonObject response) => new(
        CollectionsUtil.GetDictionary(GetData(response), "campaigns_status", defaultValue: null)
            ?.ToDictionary(static campaign => campaign.Key, static campaign => ConvertInvariant.ToInt32(campaign.Value)));

    public static IamContact ParseIamContact(JsonObject response)
    {
        var data = GetData(response);
        return new IamContact(new Qid(CollectionsUtil.GetLongOrThrow(data, "qid")), CollectionsUtil.GetStringOrThrow(data, "id"));
    }

    public static GetIamMessagesResponse ParseGetIamMessagesResponse(JsonObject response, Core.Platform.Platform platform)
    {
        var data = GetData(response);
        var platformName = GetPlatformString(platform);
        var newsFeed = ReadMessages("newsfeed");
        var newsFeedGlobal = ReadMessages("newsfeed_global");
        var inAppMessages = ReadMessages("iam");
        var inAppMessagesGlobal = ReadMessages("iam_global");
        return new GetIamMessagesResponse(inAppMessages, inAppMessagesGlobal, newsFeed, newsFeedGlobal);

        List<IamMessagePayload> ReadMessages(string listName) =>
            ParseIamMessagesPayload(CollectionsUtil.GetList(data, listName, defaultValue: null) ?? [], platformName);
    }

    public static List<IamMessagePayload> ParseIamMessagesPayload(List<object?> list, string platform) =>
        [.. list.OfType<JsonObject>().Select(message => IamMessagePayload.Parse(message, platform)).OfType<IamMessagePayload>()];

    /// <summary>
    /// Returns the name that messages use for a platform, or an empty string if there are no messages specifically for this platform.
    /// </summary>
    public static string GetPlatformString(Core.Platform.Platform platform) => platform switch
    {
        Core.Platform.Platform.iOS => "ios",
        Core.Platform.Platform.Android => "android",
        Core.Platform.Platform.Windows => "windows",
        Core.Platform.Platform.macOS => "mac",
        _ => "",
    };

    public static GetIamMetadataResponse ParseGetIamMetadataResponse(JsonObject response) =>
        new([.. (CollectionsUtil.GetList(response, "data", defaultValue: null) ?? []).OfType<JsonObject>().Select(ParseMetadata)]);

    internal static JsonObject GetData(JsonObject response) => CollectionsUtil.GetDictionaryOrThrow(response, "data");

    private static IamMetadataPayload ParseMetadata(JsonObject entry)
    {
        var status = CollectionsUtil.GetDictionary(entry, "read_status", defaultValue: null);
        return new IamMetadataPayload(
            CollectionsUtil.GetInt(entry, "message_id", defaultValue: 0),
            CollectionsUtil.GetBool(entry, "global", defaultValue: false),
            status == null ? null : new IamMetadata(
                CollectionsUtil.GetInt(status, "count", defaultValue: 0),
                IamMessagePayload.ParseTime(CollectionsUtil.GetStringOrThrow(status, "lastread"))));
    }
}
