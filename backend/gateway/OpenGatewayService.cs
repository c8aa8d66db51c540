using System.Text.Json;

namespace Backend;

/// <summary>A service of the publisher's gateway that accepts all requests, even without the ID of an app.</summary>
public abstract class OpenGatewayService(BackendState world) : GatewayService(world)
{
    protected override JsonSerializerOptions Form => JsonForms.CamelCase;

    protected override void Admit(Request request)
    {
    }
}
