/*
 * Answers requests for the time, the IP address and the location with signed JSON. Each handler
 * takes one timestamp and passes it to a method that both signs and returns it, so the two always
 * agree. The location comes from a single record for all players.
 */
namespace Backend;

/// <summary>A service that returns the current time, and the IP address and location of the player's device.</summary>
internal sealed class InstrumentsService : StudioService
{
    private readonly Records<Location> _locations;

    public InstrumentsService(BackendState state)
        : base(state)
    {
        _locations = state.Records<Location>("location");
        AddOperation("GET", "", _ => CreateTimeResponse(Timestamp));
        AddOperation("GET", "ip", _ => CreateAddressResponse(Timestamp, CurrentLocation.ip));
        AddOperation("GET", "ipAndLocation", _ => CreateLocationResponse(Timestamp, CurrentLocation));
    }

    /// <summary>
    /// Looked up for each request, so a changed record takes effect at once. Without a record, the
    /// defaults of Location apply.
    /// </summary>
    private Location CurrentLocation => _locations.Find(BackendState.GlobalRecordId) ?? new Location();

    private static Response CreateTimeResponse(long timestamp) =>
        Response.Json(new { status = "ok", responseTimestamp = timestamp, header = Sign("", $"{timestamp}") });

    private Response CreateAddressResponse(long timestamp, string ipAddress) => Response.Json(
        new
        {
            status = "ok",
            responseTimestamp = timestamp,
            header = Sign(State.GetSecret("instruments-secret"), $"{timestamp}", ipAddress),
            ipAddress,
        });

    private Response CreateLocationResponse(long timestamp, Location location)
    {
        // Joined once so that the signed and the returned text are identical, by default
        // "-37.81,175.77".
        var coordinates = $"{location.latitude},{location.longitude}";
        return Response.Json(new
        {
            status = "ok",
            responseTimestamp = timestamp,
            header = Sign(
                State.GetSecret("instruments-secret"), $"{timestamp}", location.ip, location.countryCode, location.city, coordinates),
            ipAddress = location.ip,
            country = location.countryCode,
            location.city,
            location = coordinates,
        });
    }
}
