using System.Text.Json;

namespace Backend;

/// <summary>
/// A service that simulates a third party, such as a mailbox, a web page or a social network. It accepts all requests, without an app ID or
/// a session.
/// </summary>
internal abstract class SimulatorService(BackendState state) : Service(state)
{
    protected override JsonSerializerOptions JsonOptions => SerializerOptions.CamelCase;

    public override Response CreateErrorResponse(ServiceException exception) => Response.Text(exception.Message, exception.Status);

    public override string? FindPlayerId(Request request) => null;
}
