namespace Backend;

/// <summary>Tells where somebody is: where the record "location/here" says, or nowhere special.</summary>
internal sealed class LocationService : OpenGatewayService
{
    public LocationService(World world)
        : base(world)
    {
        var locations = world.Records<Location>("location");
        On("GET", "ip", _ => Answer.Json(locations.Find("here") ?? new Location()));
    }
}
