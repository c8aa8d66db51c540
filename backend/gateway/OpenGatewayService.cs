using System.Text.Json;

namespace Backend;

/// <summary>A service of the gateway that answers everybody, also who names no app.</summary>
public abstract class OpenGatewayService(BackendState world) : GatewayService(world)
{
    protected override JsonSerializerOptions Form => JsonForms.CamelCase;

    protected override void Admit(Request request)
    {
    }
}
