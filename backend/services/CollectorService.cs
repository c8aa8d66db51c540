using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Stores the events of the studio's games. A game sends an event again until it receives "ok", so repeated events are accepted.
/// </summary>
internal sealed class CollectorService : Service
{
    public CollectorService(BackendState state)
        : base(state)
    {
        AddOperation("POST", "", SaveEvent);
        AddOperation("POST", "id-mapping", SaveEvent);
    }

    internal override bool ReceivesOnlyEvents => true;

    protected override JsonSerializerOptions JsonOptions => SerializerOptions.Unchanged;

    public override Response CreateErrorResponse(ServiceException exception) => Response.Text(exception.Message, exception.Status);

    public override string? FindPlayerId(Request request) => null;

    private Response SaveEvent(ServiceRequest request)
    {
        var gameEvent = request.ReadBody<JsonObject>();
        State.Records<JsonObject>("game-events").Set(BackendState.CreateId(), gameEvent, $"{gameEvent["u"]}");
        return Response.Text("ok");
    }
}
