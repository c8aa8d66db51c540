/*
 * Holds the location fields that the server returns as plain JSON, without an envelope. The
 * setters are protected, so callers can only read the values; Json.NET can still fill them because
 * each property has a JsonProperty attribute.
 */
using Newtonsoft.Json;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The location of an IP address.</summary>
public class QGetLocationResponse : QApiBaseResponse
{
    [JsonProperty("countryCode")]
    public string? CountryCode { get; protected set; }

    [JsonProperty("ip")]
    public string? Ip { get; protected set; }

    [JsonProperty("areaCode")]
    public string? AreaCode { get; protected set; }

    [JsonProperty("city")]
    public string? City { get; protected set; }

    /// <summary>
    /// False also when the server omits the field, since a bool has no null state.
    /// </summary>
    [JsonProperty("isEEA")]
    public bool IsEea { get; protected set; }

    [JsonProperty("isEU")]
    public bool IsEu { get; protected set; }

    [JsonProperty("latitude")]
    public string? Latitude { get; protected set; }

    [JsonProperty("longitude")]
    public string? Longitude { get; protected set; }

    [JsonProperty("metroCode")]
    public string? MetroCode { get; protected set; }

    [JsonProperty("postalCode")]
    public string? PostalCode { get; protected set; }

    [JsonProperty("region")]
    public string? Region { get; protected set; }
}
