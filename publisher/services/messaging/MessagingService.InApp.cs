using System.Globalization;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using JsonObject = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <content>Operations for messages shown in the game.</content>
public partial class MessagingService
{
    private const int MaxMessages = 100;

    public override Task<Result<IamContact, IamApiError>> SaveIamContact(string? locale, Qid? appAuthQid)
    {
        var checks = CombineChecks(Preconditions.NotNullOrEmpty(locale, "locale"), CheckAuthentication(appAuthQid));
        if (!checks)
        {
            return CreatePreconditionError<IamContact, IamApiError>(checks.ErrorMessage);
        }

        return RequestData<IamContact, IamApiError>(
            WebMethod.Put, $"channel/iam/id/{appAuthQid ?? SessionQid}", MessagingUtil.ParseIamContact,
            new JsonObject { ["locale"] = locale });
    }

    public override Task<Result<GetIamMessagesResponse, IamApiError>> GetIamMessages(
        int startMessageId, int startMessageIdGlobal, int limit = MaxMessages, IamFetchMessageType type = IamFetchMessageType.Both)
    {
        var checks = CheckPageRequest(startMessageId, startMessageIdGlobal, limit);
        if (!checks)
        {
            return CreatePreconditionError<GetIamMessagesResponse, IamApiError>(checks.ErrorMessage);
        }

        return RequestData<GetIamMessagesResponse, IamApiError>(
            WebMethod.Get,
            $"channel/iam/id/{SessionQid}/messages{CreateGetIamMessagesQueryParameters(startMessageId, startMessageIdGlobal, limit, type)}",
            response => MessagingUtil.ParseGetIamMessagesResponse(response, DeviceInfoBase!.Platform));
    }

    public override Task<Result<IamApiError>> UpdateIamMetadata(
        int messageId, bool isGlobal, int viewCount, DateTime lastViewedTimeStampUtc)
    {
        var checks = CombineChecks(
            CheckAuthentication(),
            Preconditions.True(messageId >= 0),
            Preconditions.True(viewCount > 0),
            Preconditions.True(lastViewedTimeStampUtc <= TimeUtil.CurrentDateTime()),
            CheckHasPlayer());
        if (!checks)
        {
            return CreatePreconditionError<IamApiError>(checks.ErrorMessage);
        }

        return SendCommand<IamApiError>(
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
        int startMessageId, int startMessageIdGlobal, int limit = MaxMessages)
    {
        var checks = CheckPageRequest(startMessageId, startMessageIdGlobal, limit);
        if (!checks)
        {
            return CreatePreconditionError<GetIamMetadataResponse, IamApiError>(checks.ErrorMessage);
        }

        return RequestData<GetIamMetadataResponse, IamApiError>(
            WebMethod.Get,
            $"channel/iam/id/{SessionQid}/metas{CreatePageQuery(startMessageId, startMessageIdGlobal, limit)}",
            MessagingUtil.ParseGetIamMetadataResponse);
    }

    private static string CreateGetIamMessagesQueryParameters(int start, int startGlobal, int limit, IamFetchMessageType type) =>
        CreatePageQuery(start, startGlobal, limit) + type switch
        {
            IamFetchMessageType.InAppMessage => "&type=iam",
            IamFetchMessageType.NewsFeedItem => "&type=newsfeed",
            _ => "",
        };

    private static string CreatePageQuery(int start, int startGlobal, int limit) => string.Create(
        CultureInfo.InvariantCulture, $"?start={start}&startglobal={startGlobal}&limit={Math.Min(limit, MaxMessages)}");

    private PreconditionsResult CheckPageRequest(int startMessageId, int startMessageIdGlobal, int limit) => CombineChecks(
        CheckAuthentication(),
        Preconditions.True(startMessageId >= 0),
        Preconditions.True(startMessageIdGlobal >= 0),
        Preconditions.True(limit > 0),
        CheckHasPlayer());
}
