namespace Backend;

/// <summary>Tells a device its address and place, and anybody the time.</summary>
internal sealed class InstrumentsService : StudioService
{
    private readonly Records<Location> _locations;

    public InstrumentsService(World world)
        : base(world)
    {
        _locations = world.Records<Location>("location");
        On("GET", "", _ => Answer.Json(new { status = "ok", responseTimestamp = Timestamp, header = Sign("", $"{Timestamp}") }));
        On("GET", "ip", _ => TellAddress(Timestamp, Here.ip));
        On("GET", "ipAndLocation", _ => TellPlace(Timestamp, Here));
    }

    private Location Here => _locations.Find("here") ?? new Location();

    private Answer TellAddress(long time, string ipAddress) => Answer.Json(
        new { status = "ok", responseTimestamp = time, header = Sign(World.Secret("instruments-secret"), $"{time}", ipAddress), ipAddress });

    private Answer TellPlace(long time, Location here)
    {
        var location = $"{here.latitude},{here.longitude}";
        return Answer.Json(new
        {
            status = "ok",
            responseTimestamp = time,
            header = Sign(World.Secret("instruments-secret"), $"{time}", here.ip, here.countryCode, here.city, location),
            ipAddress = here.ip,
            country = here.countryCode,
            here.city,
            location,
        });
    }
}
