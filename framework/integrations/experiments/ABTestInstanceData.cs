using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Vrelworks.Framework.Core.Json;

namespace Vrelworks.Framework.Services.ABTest;

/// <summary>The participation of a player in an A/B test. Timestamps are stored as text.</summary>
public class ABTestInstanceData
{
    public string? testKey;
    public string? variantKey;
    public JObject? variantData;
    public string? testStatus;
    public string? registerTimestamp;
    public string? leaveTimestamp;

    [JsonProperty("startDate")]
    public string? testStartTimestamp;

    [JsonProperty("endDate")]
    public string? testEndTimestamp;
    public string? testInstanceStatus;
    public string? registerAppVersion;
    public string? registerBuildNumber;
    public string? testSlug;

    [JsonIgnore]
    public string? VariantDataAsStr => variantData?.ToString(Formatting.None);

    [JsonIgnore]
    public Dictionary<string, object?>? VariantDataAsDict =>
        VariantDataAsStr is { } text ? text.Deserialize<Dictionary<string, object?>>() : null;

    /// <summary>Returns a shallow copy, which shares <see cref="variantData"/>.</summary>
    public ABTestInstanceData Clone() => (ABTestInstanceData)MemberwiseClone();
}
