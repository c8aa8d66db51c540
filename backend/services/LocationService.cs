namespace Backend;

/// <summary>Returns the player's location from the record "location/here", or the default location if there is none.</summary>
internal sealed class LocationService : OpenGatewayService
{
    public LocationService(BackendState state)
        : base(state)
    {
        var locations = state.Records<Location>("location");
        AddOperation("GET", "ip", _ => Response.Json(locations.Find(BackendState.GlobalRecordId) ?? new Location()));
    }
}
