using System.Text.Json;

namespace Backend;

/// <summary>
/// A service that simulates a third party, such as a mailbox, a web page or a social network. It accepts all requests, without an app ID or a session.
/// </summary>
internal abstract class SimulatorService(BackendState world) : Service(world)
{
    protected override JsonSerializerOptions Form => JsonForms.CamelCase;

    public override Response Refuse(ServiceException refusal) => Response.Text(refusal.Message, refusal.Status);

    public override string? OwnerOf(Request request) => null;
}
