using System.Globalization;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using JsonObject = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <content>Operations for messages that the game shows.</content>
public partial class MessagingService
{
    private const int MostMessages = 100;

    public override Task<Result<IamContact, IamApiError>> SaveIamContact(string? locale, Qid? appAuthQid)
    {
        var checks = All(Preconditions.NotNullOrEmpty(locale, "locale"), IsAuthenticated(appAuthQid));
        if (!checks)
        {
            return Refuse<IamContact, IamApiError>(checks.ErrorMessage);
        }

        return Ask<IamContact, IamApiError>(
            WebMethod.Put, $"channel/iam/id/{appAuthQid ?? SessionQid}", MessagingUtil.ParseIamContact, new JsonObject { ["locale"] = locale });
    }

    public override Task<Result<GetIamMessagesResponse, IamApiError>> GetIamMessages(
        int startMessageId, int startMessageIdGlobal, int limit = MostMessages, IamFetchMessageType type = IamFetchMessageType.Both)
    {
        var checks = CanPage(startMessageId, startMessageIdGlobal, limit);
        if (!checks)
        {
            return Refuse<GetIamMessagesResponse, IamApiError>(checks.ErrorMessage);
        }

        return Ask<GetIamMessagesResponse, IamApiError>(
            WebMethod.Get,
            $"channel/iam/id/{SessionQid}/messages{CreateGetIamMessagesQueryParameters(startMessageId, startMessageIdGlobal, limit, type)}",
            response => MessagingUtil.ParseGetIamMessagesResponse(response, DeviceInfoBase!.Platform));
    }

    public override Task<Result<IamApiError>> UpdateIamMetadata(int messageId, bool isGlobal, int viewCount, DateTime lastViewedTimeStampUtc)
    {
        var checks = All(
            IsAuthenticated(),
            Preconditions.True(messageId >= 0),
            Preconditions.True(viewCount > 0),
            Preconditions.True(lastViewedTimeStampUtc <= TimeUtil.CurrentDateTime()),
            HasPlayer());
        if (!checks)
        {
            return Refuse<IamApiError>(checks.ErrorMessage);
        }

        return Tell<IamApiError>(
            WebMethod.Put,
            string.Create(CultureInfo.InvariantCulture, $"channel/iam/id/{SessionQid}/message/{messageId}/meta"),
            new JsonObject
            {
                ["global"] = isGlobal,
                ["count"] = viewCount,
                ["lastread"] = lastViewedTimeStampUtc.ToString("yyyy'-'MM'-'ddTHH':'mm':'ss'Z'", CultureInfo.InvariantCulture),
            });
    }

    public override Task<Result<GetIamMetadataResponse, IamApiError>> GetIamMetadata(
        int startMessageId, int startMessageIdGlobal, int limit = MostMessages)
    {
        var checks = CanPage(startMessageId, startMessageIdGlobal, limit);
        if (!checks)
        {
            return Refuse<GetIamMetadataResponse, IamApiError>(checks.ErrorMessage);
        }

        return Ask<GetIamMetadataResponse, IamApiError>(
            WebMethod.Get,
            $"channel/iam/id/{SessionQid}/metas{PageOf(startMessageId, startMessageIdGlobal, limit)}",
            MessagingUtil.ParseGetIamMetadataResponse);
    }

    private static string CreateGetIamMessagesQueryParameters(int start, int startGlobal, int limit, IamFetchMessageType type) =>
        PageOf(start, startGlobal, limit) + type switch
        {
            IamFetchMessageType.InAppMessage => "&type=iam",
            IamFetchMessageType.NewsFeedItem => "&type=newsfeed",
            _ => "",
        };

    private static string PageOf(int start, int startGlobal, int limit) => string.Create(
        CultureInfo.InvariantCulture, $"?start={start}&startglobal={startGlobal}&limit={Math.Min(limit, MostMessages)}");

    private PreconditionsResult CanPage(int startMessageId, int startMessageIdGlobal, int limit) => All(
        IsAuthenticated(),
        Preconditions.True(startMessageId >= 0),
        Preconditions.True(startMessageIdGlobal >= 0),
        Preconditions.True(limit > 0),
        HasPlayer());
}
