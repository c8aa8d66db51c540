namespace Backend;

/// <summary>Tells whoever asks that the network is there.</summary>
internal sealed class ProbeService : GatewayService
{
    public ProbeService(World world)
        : base(world) => On("GET", "", static _ => Answer.Text("ok"));

    protected override void Admit(Request request)
    {
    }
}
