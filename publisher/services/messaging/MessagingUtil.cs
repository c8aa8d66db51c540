using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Tree = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>Reads the responses of the messaging service. Throws an exception if a value is missing or has the wrong type.</summary>
public static partial class MessagingUtil
{
    public static EmailContact ParseGetEmailContactResponse(Tree answer)
    {
        var data = DataOf(answer);
        return new EmailContact(
            new Qid(CollectionsUtil.GetLongOrThrow(data, "qid")),
            CollectionsUtil.GetStringOrThrow(data, "email"),
            CollectionsUtil.GetStringOrThrow(data, "locale"));
    }

    public static GetEmailVerificationStatusResponse ParseEmailVerificationStatus(Tree answer)
    {
        var data = DataOf(answer);
        return new GetEmailVerificationStatusResponse(
            CollectionsUtil.GetBoolOrThrow(data, "verified"),
            CollectionsUtil.GetStringOrThrow(data, "email"),
            CollectionsUtil.GetBoolOrThrow(data, "verification_in_progress"),
            CollectionsUtil.GetString(data, "new_email", null));
    }

    public static GetCampaignStatusResponse ParseCampaignStatus(Tree answer) => new(
        CollectionsUtil.GetDictionary(DataOf(answer), "campaigns_status", null)
            ?.ToDictionary(static campaign => campaign.Key, static campaign => ConvertInvariant.ToInt32(campaign.Value)));

    public static IamContact ParseIamContact(Tree answer)
    {
        var data = DataOf(answer);
        return new IamContact(new Qid(CollectionsUtil.GetLongOrThrow(data, "qid")), CollectionsUtil.GetStringOrThrow(data, "id"));
    }

    public static GetIamMessagesResponse ParseGetIamMessagesResponse(Tree answer, Core.Platform.Platform platform)
    {
        var (data, device) = (DataOf(answer), GetPlatformString(platform));
        List<IamMessagePayload> Read(string list) => ParseIamMessagesPayload(CollectionsUtil.GetList(data, list, null) ?? [], device);
        var (news, newsForAll) = (Read("newsfeed"), Read("newsfeed_global"));
        return new GetIamMessagesResponse(Read("iam"), Read("iam_global"), news, newsForAll);
    }

    public static List<IamMessagePayload> ParseIamMessagesPayload(List<object?> list, string platform) =>
        [.. list.OfType<Tree>().Select(message => IamMessagePayload.Parse(message, platform)).OfType<IamMessagePayload>()];

    /// <summary>Returns the name of a platform in messages, or an empty text if the platform only receives messages for all platforms.</summary>
    public static string GetPlatformString(Core.Platform.Platform platform) => platform switch
    {
        Core.Platform.Platform.iOS => "ios",
        Core.Platform.Platform.Android => "android",
        Core.Platform.Platform.Windows => "windows",
        Core.Platform.Platform.macOS => "mac",
        _ => "",
    };

    public static GetIamMetadataResponse ParseGetIamMetadataResponse(Tree answer) =>
        new([.. (CollectionsUtil.GetList(answer, "data", null) ?? []).OfType<Tree>().Select(ParseMetadata)]);

    internal static Tree DataOf(Tree answer) => CollectionsUtil.GetDictionaryOrThrow(answer, "data");

    private static IamMetadataPayload ParseMetadata(Tree entry)
    {
        var status = CollectionsUtil.GetDictionary(entry, "read_status", null);
        return new IamMetadataPayload(
            CollectionsUtil.GetInt(entry, "message_id", 0),
            CollectionsUtil.GetBool(entry, "global", false),
            status == null ? null : new IamMetadata(
                CollectionsUtil.GetInt(status, "count", 0),
                IamMessagePayload.ParseTime(CollectionsUtil.GetStringOrThrow(status, "lastread"))));
    }
}
