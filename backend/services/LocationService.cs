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

    private sealed record Location(
        string countryCode = "NZ",
        string region = "WKO",
        string city = "Matamata",
        string postalCode = "3400",
        string areaCode = "",
        string metroCode = "",
        string latitude = "-37.81",
        string longitude = "175.77",
        string ip = "192.0.2.1",
        bool isEEA = false,
        bool isEU = false);
}
