using System.Text.Json;

namespace Backend;

/// <summary>A service of the publisher's gateway that also accepts requests without an app ID.</summary>
public abstract class PublicGatewayService(BackendState state) : GatewayService(state)
{
    protected override JsonSerializerOptions JsonOptions => SerializerOptions.CamelCase;

    protected override void AuthorizeRequest(Request request)
    {
    }
}
