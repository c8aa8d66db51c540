using System.Globalization;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>Messages that games show. Their texts are kept in the records "inboxes".</summary>
internal sealed partial class MessagingService
{
    private Records<InboxMessage> _inboxes = null!;
    private Records<ReadStatus> _readings = null!;

    private static string ReadingOf(string owner, bool isGlobal, int message) =>
        string.Create(CultureInfo.InvariantCulture, $"{owner}/{(isGlobal ? "all" : "own")}/{message}");

    private static int NumberOf(Call call, string name, int least) =>
        int.TryParse(call.Query(name), CultureInfo.InvariantCulture, out var number) && number >= least
            ? number
            : throw Refusal.Malformed($"'{name}' is no number from {least} on.");

    private void AddInboxes(World world)
    {
        _inboxes = world.Records<InboxMessage>("inboxes");
        _readings = world.Records<ReadStatus>("messages read");
        OnApp("PUT", "v1/app/{app}/channel/iam/id/{id}", call =>
        {
            var owner = PlayerOf(call);
            return Done(new { qid = call.Number("id"), id = $"iam-{owner}" });
        });
        OnApp("GET", "v1/app/{app}/channel/iam/id/{id}/messages", ReadInboxes);
        OnApp("PUT", "v1/app/{app}/channel/iam/id/{id}/message/{message}/meta", call =>
        {
            var (owner, wish) = (PlayerOf(call), call.Read<Reading>());
            _readings.Set(ReadingOf(owner, wish.Global, (int)call.Number("message")), new ReadStatus(wish.Count, wish.Lastread), owner);
            return Done();
        });
        OnApp("GET", "v1/app/{app}/channel/iam/id/{id}/metas", call => Done(
            Page(call, "", isGlobal: false).Concat(Page(call, "", isGlobal: true)).Select(entry =>
                new { message_id = entry.Message.Id, global = entry.IsGlobal, read_status = entry.ReadStatus() })));
    }

    private Answer ReadInboxes(Call call)
    {
        var data = new JsonObject();
        foreach (var channel in (string[])["newsfeed", "iam"])
        {
            if (call.Query("type") is { } type && type != channel)
            {
                continue;
            }

            data[channel] = new JsonArray([.. Page(call, channel, isGlobal: false).Select(static entry => entry.Read())]);
            data[$"{channel}_global"] = new JsonArray([.. Page(call, channel, isGlobal: true).Select(static entry => entry.Read())]);
        }

        return Done(data);
    }

    /// <summary>Messages of a channel, or of all when it is empty, from the id on that the caller names.</summary>
    private List<Entry> Page(Call call, string channel, bool isGlobal)
    {
        var owner = PlayerOf(call);
        var first = NumberOf(call, isGlobal ? "startglobal" : "start", 0);
        return
        [
            .. _inboxes.All()
                .Where(message => message.Owner == (isGlobal ? "" : owner) && message.Id >= first && (channel.Length == 0 || message.Channel == channel))
                .OrderBy(static message => message.Id)
                .Take(NumberOf(call, "limit", 1))
                .Select(message => new Entry(message, isGlobal, _readings.Find(ReadingOf(owner, isGlobal, message.Id)))),
        ];
    }

    private sealed record Reading(bool Global, int Count, string Lastread);

    private sealed record Entry(InboxMessage Message, bool IsGlobal, ReadStatus? Status)
    {
        public JsonNode Read()
        {
            var message = Message.Message.DeepClone();
            message["messageId"] = Message.Id;
            if (Status != null && message["meta"] is JsonObject meta)
            {
                meta["read_status"] = ReadStatus();
            }

            return message;
        }

        public JsonObject? ReadStatus() => Status == null ? null : new() { ["count"] = Status.Count, ["lastread"] = Status.Lastread };
    }
}
