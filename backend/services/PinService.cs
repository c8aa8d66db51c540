/*
 * Registers one operation, which creates a numeric PIN for the player named in the path, stores it
 * with an expiry time and returns it.
 */
namespace Backend;

/// <summary>Creates players' PINs for the privacy portal.</summary>
internal sealed class PinService : GatewayService
{
    private const int PinLength = 8;
    private static readonly TimeSpan Lifetime = TimeSpan.FromDays(7);

    public PinService(BackendState state)
        : base(state)
    {
        var pins = state.Records<Pin>("pins");
        AddAppOperation("POST", "v1/apps/{app}/players/{player}/pin", request =>
        {
            var playerId = request.GetNumber("player");
            // The session is read only if the request does not come from the app; in that case it
            // must belong to the player in the path.
            if (!IsFromApp(request.HttpRequest) && GetSession(request.HttpRequest).Player != playerId)
            {
                var error = new
                {
                    code = 403,
                    category = "Compliance.Player.Foreign",
                    message = "The session belongs to another player.",
                    details = "",
                };
                return Response.Json(new { status_code = 1, error_data = error });
            }

            var pin = BackendState.CreateNumericCode(PinLength);
            // The PIN itself is the key, so a PIN leads to its player without further input. The
            // expiry time is only recorded here.
            pins.Set(pin, new Pin(playerId, State.Now + Lifetime), $"{playerId}");
            return Response.Json(new { status_code = 0, data = new { app_id = request.GetNumber("app"), player_id = playerId, pin } });
        });
    }

    private sealed record Pin(long Player, DateTimeOffset Expires);
}
