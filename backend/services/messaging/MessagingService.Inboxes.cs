/*
 * Lets clients list the messages stored for a player or for all players, and record which of them
 * the player has read. AddInboxOperations opens both record sets and then registers the handlers
 * that use them. Both listing operations go through ListMessages, which selects and sorts the
 * messages and pairs each with the player's own read status. Messages are only read here, while
 * read statuses are also written.
 */
using System.Globalization;
using System.Text.Json.Nodes;

namespace Backend;

/// <content>Provides the messages that players read in the game. They are stored in the records "inboxes".</content>
internal sealed partial class MessagingService
{
    /// <summary>
    /// Assigned in AddInboxOperations, which the constructor calls. That is why these two fields
    /// cannot be readonly and start as null.
    /// </summary>
    private Records<InboxMessage> _inboxMessages = null!;
    private Records<InboxReadStatus> _readStatuses = null!;

    /// <summary>
    /// Builds the key for both storing and finding a status, so the two stay in step. The middle
    /// part keeps a personal and a global message with the same number apart: for player "12" and
    /// message 7, the keys are "12/own/7" and "12/all/7".
    /// </summary>
    private static string GetReadStatusId(string playerId, bool isGlobal, int messageId) =>
        string.Create(CultureInfo.InvariantCulture, $"{playerId}/{(isGlobal ? "all" : "own")}/{messageId}");

    /// <summary>
    /// The parameter is required: a missing one fails to parse and is rejected like a malformed
    /// one. With a minimum of 1, "1" passes, while "0" and "x" throw.
    /// </summary>
    private static int ReadQueryNumber(ServiceRequest request, string name, int minimum)
    {
        if (!int.TryParse(request.GetQueryParameter(name), CultureInfo.InvariantCulture, out var number) || number < minimum)
        {
            throw ServiceException.Malformed($"'{name}' is not a number of at least {minimum}.");
        }

        return number;
    }

    private void AddInboxOperations(BackendState state)
    {
        _inboxMessages = state.Records<InboxMessage>("inboxes");
        _readStatuses = state.Records<InboxReadStatus>("messages read");
        AddAppOperation("PUT", "v1/app/{app}/channel/iam/id/{id}", request =>
        {
            var playerId = GetPlayerId(request);
            return CreateResponse(new { qid = request.GetNumber("id"), id = $"iam-{playerId}" });
        });
        AddAppOperation("GET", "v1/app/{app}/channel/iam/id/{id}/messages", ListInboxMessages);
        AddAppOperation("PUT", "v1/app/{app}/channel/iam/id/{id}/message/{message}/meta", request =>
        {
            var playerId = GetPlayerId(request);
            var body = request.ReadBody<ReadStatusRequest>();
            // The number in the path does not tell whether the message is personal or global, so
            // the body must. A wrong flag stores the status under a key that the listing of that
            // message does not look up.
            var id = GetReadStatusId(playerId, body.Global, (int)request.GetNumber("message"));
            _readStatuses.Set(id, new InboxReadStatus(body.Count, body.Lastread), playerId);
            return CreateResponse();
        });
        AddAppOperation("GET", "v1/app/{app}/channel/iam/id/{id}/metas", request =>
        {
            // The limit applies to each list separately, so a limit of 10 can return 20 entries.
            // Clients must send both "start" and "startglobal".
            var playerEntries = ListMessages(request, channel: null, isGlobal: false);
            var globalEntries = ListMessages(request, channel: null, isGlobal: true);
            return CreateResponse(playerEntries.Concat(globalEntries).Select(static entry =>
                new { message_id = entry.StoredMessage.Id, global = entry.IsGlobal, read_status = entry.StatusToJson() }));
        });
    }

    private Response ListInboxMessages(ServiceRequest request)
    {
        var messagesByChannel = new JsonObject();
        foreach (var channel in (string[])["newsfeed", "iam"])
        {
            // Without "type", both channels are returned. With "iam", the response has no
            // "newsfeed" keys at all, and an unknown type gives an empty object.
            if (request.GetQueryParameter("type") is { } requestedChannel && requestedChannel != channel)
            {
                continue;
            }

            var playerMessages = ListMessages(request, channel, isGlobal: false);
            var globalMessages = ListMessages(request, channel, isGlobal: true);
            messagesByChannel[channel] = new JsonArray([.. playerMessages.Select(static entry => entry.ToJson())]);
            messagesByChannel[$"{channel}_global"] = new JsonArray([.. globalMessages.Select(static entry => entry.ToJson())]);
        }

        return CreateResponse(messagesByChannel);
    }

    /// <summary>
    /// Returns the messages in the player's inbox, from all channels if <paramref name="channel"/> is null. The query parameters limit the
    /// range of message IDs and the number of messages.
    /// </summary>
    /// <param name="isGlobal">Whether to return the messages to all players, instead of those to the player alone.</param>
    private List<InboxEntry> ListMessages(ServiceRequest request, string? channel, bool isGlobal)
    {
        var playerId = GetPlayerId(request);
        var recipient = isGlobal ? "" : playerId;
        var firstId = ReadQueryNumber(request, isGlobal ? "startglobal" : "start", minimum: 0);
        var limit = ReadQueryNumber(request, "limit", minimum: 1);
        // Sorting must come before the limit, so that the lowest IDs are kept and a client can
        // page. With IDs 3, 5 and 8, a start of 4 and a limit of 1 return 5, and a start of 6 then
        // returns 8.
        var messages = _inboxMessages.All()
            .Where(message => message.Owner == recipient && message.Id >= firstId)
            .Where(message => channel == null || message.Channel == channel)
            .OrderBy(static message => message.Id)
            .Take(limit);
        // The status is looked up for the player even if the message is global, because each
        // player reads it separately.
        return [.. messages.Select(message => new InboxEntry(message, isGlobal, FindReadStatus(playerId, isGlobal, message.Id)))];
    }

    private InboxReadStatus? FindReadStatus(string playerId, bool isGlobal, int messageId) =>
        _readStatuses.Find(GetReadStatusId(playerId, isGlobal, messageId));

    private sealed record ReadStatusRequest(bool Global, int Count, string Lastread);

    private sealed record InboxEntry(InboxMessage StoredMessage, bool IsGlobal, InboxReadStatus? Status)
    {
        public JsonNode ToJson()
        {
            // The code below changes the node, and a JSON node can have only one parent. The clone
            // keeps the stored message unchanged and free to be listed again.
            var message = StoredMessage.Message.DeepClone();
            message["messageId"] = StoredMessage.Id;
            // A message without a "meta" object is returned without its status. The "metas"
            // operation reports the status in either case.
            if (Status != null && message["meta"] is JsonObject meta)
            {
                meta["read_status"] = StatusToJson();
            }

            return message;
        }

        public JsonObject? StatusToJson() => Status == null ? null : new() { ["count"] = Status.Count, ["lastread"] = Status.Lastread };
    }
}
