using System.Text.Json;

namespace Backend;

/// <summary>
/// Base class of the simulated third parties and web pages, such as a mailbox or a social network. Requests need neither an app ID nor a
/// session.
/// </summary>
internal abstract class SimulatorService(BackendState state) : Service(state)
{
    protected override JsonSerializerOptions JsonOptions => SerializerOptions.CamelCase;

    public override Response CreateErrorResponse(ServiceException exception) => Response.Text(exception.Message, exception.Status);

    public override string? FindPlayerId(Request request) => null;
}
