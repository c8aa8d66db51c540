namespace Backend;

/// <summary>Responds to clients that check whether the network is available.</summary>
internal sealed class ProbeService : GatewayService
{
    public ProbeService(BackendState world)
        : base(world) => On("GET", "", static _ => Response.Text("ok"));

    protected override void Admit(Request request)
    {
    }
}
