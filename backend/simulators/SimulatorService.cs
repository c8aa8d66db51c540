using System.Text.Json;

namespace Backend;

/// <summary>
/// Plays a part that belongs neither to the studio nor to the publisher's gateway: a letter box, a page, a social network. Anybody may ask.
/// </summary>
internal abstract class SimulatorService(BackendState world) : Service(world)
{
    protected override JsonSerializerOptions Form => JsonForms.CamelCase;

    public override Response Refuse(ServiceException refusal) => Response.Text(refusal.Message, refusal.Status);

    public override string? OwnerOf(Request request) => null;
}
