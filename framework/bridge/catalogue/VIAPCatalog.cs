/*
 * Maps the catalogue's JSON to a version number and an array of products, which stays null if the
 * JSON lacks it.
 */
using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The products that the stores sell.</summary>
public class VIAPCatalog : SerializableBaseObject
{
    [JsonProperty("version")]
    public long Version { get; set; }

    [JsonProperty("products")]
    public VIAPProduct[]? Products { get; set; }
}
