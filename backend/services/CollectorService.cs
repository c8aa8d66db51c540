using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>Stores the events of the studio's games. A game sends an event again until it receives "ok", so repeated events are accepted.</summary>
internal sealed class CollectorService : Service
{
    public CollectorService(BackendState world)
        : base(world)
    {
        On("POST", "", SaveEvent);
        On("POST", "id-mapping", SaveEvent);
    }

    internal override bool OnlyTakesEvents => true;

    protected override JsonSerializerOptions Form => JsonForms.AsNamed;

    public override Response Refuse(ServiceException refusal) => Response.Text(refusal.Message, refusal.Status);

    public override string? OwnerOf(Request request) => null;

    private Response SaveEvent(ServiceRequest call)
    {
        var gameEvent = call.Read<JsonObject>();
        World.Records<JsonObject>("game-events").Set(BackendState.NewId(), gameEvent, $"{gameEvent["u"]}");
        return Response.Text("ok");
    }
}
