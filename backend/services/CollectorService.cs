using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>Collects the events of the studio's games. Anything but "ok" makes a game send an event again, so a repeated one is welcome too.</summary>
internal sealed class CollectorService : Service
{
    public CollectorService(World world)
        : base(world)
    {
        On("POST", "", Take);
        On("POST", "id-mapping", Take);
    }

    internal override bool OnlyTakesEvents => true;

    protected override JsonSerializerOptions Form => JsonForms.AsNamed;

    public override Answer Refuse(Refusal refusal) => Answer.Text(refusal.Message, refusal.Status);

    public override string? OwnerOf(Request request) => null;

    private Answer Take(Call call)
    {
        var happened = call.Read<JsonObject>();
        World.Records<JsonObject>("game-events").Set(World.NewId(), happened, $"{happened["u"]}");
        return Answer.Text("ok");
    }
}
