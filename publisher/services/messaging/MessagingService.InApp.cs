using System.Globalization;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Tree = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <content>Operations for messages that the game shows.</content>
public partial class MessagingService
{
    private const int MostMessages = 100;

    public override Task<Result<IamContact, IamApiError>> SaveIamContact(string? locale, Qid? appAuthQid)
    {
        var given = All(Preconditions.NotNullOrEmpty(locale, "locale"), IsAuthenticated(appAuthQid));
        return given
            ? Ask<IamContact, IamApiError>(
                WebMethod.Put, $"channel/iam/id/{appAuthQid ?? SessionQid}", MessagingUtil.ParseIamContact, new Tree { ["locale"] = locale })
            : Refuse<IamContact, IamApiError>(given.ErrorMessage);
    }

    public override Task<Result<GetIamMessagesResponse, IamApiError>> GetIamMessages(
        int startMessageId, int startMessageIdGlobal, int limit = MostMessages, IamFetchMessageType type = IamFetchMessageType.Both)
    {
        var given = CanPage(startMessageId, startMessageIdGlobal, limit);
        return given
            ? Ask<GetIamMessagesResponse, IamApiError>(
                WebMethod.Get,
                $"channel/iam/id/{SessionQid}/messages{CreateGetIamMessagesQueryParameters(startMessageId, startMessageIdGlobal, limit, type)}",
                answer => MessagingUtil.ParseGetIamMessagesResponse(answer, DeviceInfoBase!.Platform))
            : Refuse<GetIamMessagesResponse, IamApiError>(given.ErrorMessage);
    }

    public override Task<Result<IamApiError>> UpdateIamMetadata(int messageId, bool isGlobal, int viewCount, DateTime lastViewedTimeStampUtc)
    {
        var given = All(
            IsAuthenticated(),
            Preconditions.True(messageId >= 0),
            Preconditions.True(viewCount > 0),
            Preconditions.True(lastViewedTimeStampUtc <= TimeUtil.CurrentDateTime()),
            HasPlayer());
        return given
            ? Tell<IamApiError>(
                WebMethod.Put,
                string.Create(CultureInfo.InvariantCulture, $"channel/iam/id/{SessionQid}/message/{messageId}/meta"),
                new Tree
                {
                    ["global"] = isGlobal,
                    ["count"] = viewCount,
                    ["lastread"] = lastViewedTimeStampUtc.ToString("yyyy'-'MM'-'ddTHH':'mm':'ss'Z'", CultureInfo.InvariantCulture),
                })
            : Refuse<IamApiError>(given.ErrorMessage);
    }

    public override Task<Result<GetIamMetadataResponse, IamApiError>> GetIamMetadata(
        int startMessageId, int startMessageIdGlobal, int limit = MostMessages)
    {
        var given = CanPage(startMessageId, startMessageIdGlobal, limit);
        return given
            ? Ask<GetIamMetadataResponse, IamApiError>(
                WebMethod.Get,
                $"channel/iam/id/{SessionQid}/metas{PageOf(startMessageId, startMessageIdGlobal, limit)}",
                MessagingUtil.ParseGetIamMetadataResponse)
            : Refuse<GetIamMetadataResponse, IamApiError>(given.ErrorMessage);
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
