namespace Backend;

/// <summary>
/// A service that returns the player's location. Developers can change the location for all players in the record "location/here".
/// </summary>
internal sealed class LocationService : PublicGatewayService
{
    public LocationService(BackendState state)
        : base(state)
    {
        var locations = state.Records<Location>("location");
        AddOperation("GET", "ip", _ => Response.Json(locations.Find(BackendState.GlobalRecordId) ?? new Location()));
    }
}
