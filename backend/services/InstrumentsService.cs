namespace Backend;

/// <summary>Returns the IP address and location of a device, and the current time.</summary>
internal sealed class InstrumentsService : StudioService
{
    private readonly Records<Location> _locations;

    public InstrumentsService(BackendState state)
        : base(state)
    {
        _locations = state.Records<Location>("location");
        AddOperation("GET", "", _ => Response.Json(new { status = "ok", responseTimestamp = Timestamp, header = Sign("", $"{Timestamp}") }));
        AddOperation("GET", "ip", _ => CreateAddressResponse(Timestamp, CurrentLocation.ip));
        AddOperation("GET", "ipAndLocation", _ => CreateLocationResponse(Timestamp, CurrentLocation));
    }

    private Location CurrentLocation => _locations.Find("here") ?? new Location();

    private Response CreateAddressResponse(long time, string ipAddress) => Response.Json(
        new { status = "ok", responseTimestamp = time, header = Sign(State.Secret("instruments-secret"), $"{time}", ipAddress), ipAddress });

    private Response CreateLocationResponse(long time, Location current)
    {
        var location = $"{current.latitude},{current.longitude}";
        return Response.Json(new
        {
            status = "ok",
            responseTimestamp = time,
            header = Sign(State.Secret("instruments-secret"), $"{time}", current.ip, current.countryCode, current.city, location),
            ipAddress = current.ip,
            country = current.countryCode,
            current.city,
            location,
        });
    }
}
