namespace Backend;

/// <summary>The location that the services report for all players. Developers set it in the record "location/here".</summary>
internal sealed record Location(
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
