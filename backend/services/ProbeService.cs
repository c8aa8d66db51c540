namespace Backend;

/// <summary>Responds to clients that check whether the network is available.</summary>
internal sealed class ProbeService : GatewayService
{
    public ProbeService(BackendState state)
        : base(state) => AddOperation("GET", "", static _ => Response.Text("ok"));

    protected override void AuthorizeRequest(Request request)
    {
    }
}
