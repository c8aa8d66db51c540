namespace Backend;

/// <summary>Creates players' PINs for the privacy portal.</summary>
internal sealed class PinService : GatewayService
{
    private static readonly TimeSpan Lifetime = TimeSpan.FromDays(7);

    public PinService(BackendState world)
        : base(world)
    {
        var pins = world.Records<Pin>("pins");
        OnApp("POST", "v1/apps/{app}/players/{player}/pin", call =>
        {
            var player = call.Number("player");
            if (!IsFromApp(call.Request) && SessionOf(call.Request).Player != player)
            {
                return Response.Json(new
                {
                    status_code = 1,
                    error_data = new { code = 403, category = "Compliance.Player.Foreign", message = "That is another player.", details = "" },
                });
            }

            var pin = BackendState.NewCode(8);
            pins.Set(pin, new Pin(player, World.Now + Lifetime), $"{player}");
            return Response.Json(new { status_code = 0, data = new { app_id = call.Number("app"), player_id = player, pin } });
        });
    }

    private sealed record Pin(long Player, DateTimeOffset Expires);
}
