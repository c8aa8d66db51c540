namespace Backend;

/// <summary>Returns the player's location from the record "location/here", or the default location if there is none.</summary>
internal sealed class LocationService : OpenGatewayService
{
    public LocationService(BackendState world)
        : base(world)
    {
        var locations = world.Records<Location>("location");
        On("GET", "ip", _ => Response.Json(locations.Find("here") ?? new Location()));
    }
}
