using Nexo;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>Describes which ad was displayed, and where.</summary>
public class AdImpressionDetails
{
    public string? impressionId;
    public string? slotName;
    public string? slotType;
    public string? creativeType;
    public string? lineItemId;
    public string? creativeId;
    public string? providerId;
    public string? network;
    public string? attemptDate;
    public string? adGroupId;
    public string? adUnitId;
    public string? surfaceName;

    public static AdImpressionDetails? CreateFromJson(string? text) => AdJson.Read<AdImpressionDetails>(text);

    public override string ToString() => RecordJson.Write(this);
}

/// <summary>The revenue of a displayed ad.</summary>
public class AdRevenueDetails
{
    public double revenue;
    public string? currencyType;
    public string? precision;
    public string? countryCode;

    public AdRevenueDetails()
    {
    }

    public AdRevenueDetails(double revenue, string? currencyType, string? precision, string? countryCode)
    {
        this.revenue = revenue;
        this.currencyType = currencyType;
        this.precision = precision;
        this.countryCode = countryCode;
    }

    public static AdRevenueDetails? CreateFromJson(string? text) => AdJson.Read<AdRevenueDetails>(text);

    public override string ToString() => RecordJson.Write(this);
}

/// <summary>An ad impression reported by the ad plug-in: which ad was displayed, and its revenue.</summary>
public class AdImpressionData
{
    public const string ImpressionDetailsKey = "impressionDetails";
    public const string RevenueDetailsKey = "revenueDetails";

    private readonly AdImpressionDetails? _impression;
    private readonly AdRevenueDetails? _revenue;

    public AdImpressionData(AdImpressionDetails? adImpressionDetails, AdRevenueDetails? adRevenueDetails)
    {
        _impression = adImpressionDetails;
        _revenue = adRevenueDetails;
    }

    /// <summary>
    /// Parses a JSON object from the ad plug-in. It contains the impression and its revenue as two strings, which are JSON themselves.
    /// </summary>
    /// <remarks>If either string is missing, both the impression and its revenue are null.</remarks>
    /// <exception cref="JsonFormatException">One of the strings has an unexpected format.</exception>
    /// <exception cref="InvalidCastException">One of the values is not a string.</exception>
    public AdImpressionData(string? data)
    {
        if (Json.Deserialize(data) is Dictionary<string, object?> map && !IsImpressionDataNull(map))
        {
            _impression = AdImpressionDetails.CreateFromJson((string?)map[ImpressionDetailsKey]);
            _revenue = AdRevenueDetails.CreateFromJson((string?)map[RevenueDetailsKey]);
        }
    }

    public static bool IsImpressionDataNull(IDictionary<string, object?> map) =>
        !map.ContainsKey(ImpressionDetailsKey) || !map.ContainsKey(RevenueDetailsKey);

    public AdImpressionDetails? GetAdImpressionDetails() => _impression;

    public AdRevenueDetails? GetAdRevenueDetails() => _revenue;
}
