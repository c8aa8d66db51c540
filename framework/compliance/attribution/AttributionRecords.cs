using Newtonsoft.Json;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>When the game was installed, and which version of the attribution system the installation started with.</summary>
public class KRVNAppAttributionData
{
    /// <summary>The time of the first installation, in seconds since 1970.</summary>
    [JsonProperty("fit")]
    public long FirstInstallTime;

    [JsonProperty("systemVersion")]
    public KRVNAttributionSystemVersion SystemVersion;
}

/// <summary>Marks data that attribution providers store.</summary>
public interface IAttributionProviderData;

/// <summary>The data that one attribution provider stores about this installation, such as the attribution status.</summary>
public class KRVNAppAttributionProviderData : IAttributionProviderData
{
    [JsonProperty("id")]
    public string? ProviderId;

    /// <summary>When the installation is expected to be attributed, in seconds since 1970, or -1 if unknown.</summary>
    [JsonProperty("ts")]
    public long EstimatedAttributionTime = -1;

    [JsonProperty("status")]
    public KRVNAttributionStatus Status;
}

public class KRVNAppleSKANAppAttributionProviderData : KRVNAppAttributionProviderData
{
    [JsonProperty("skanStarted")]
    public bool IsStarted;

    [JsonProperty("skanTS")]
    public long StartTime = -1;

    [JsonProperty("crrSkanConversionValue")]
    public int ConversionValue = -1;

    public KRVNAppleSKANAppAttributionProviderData() => ProviderId = AppleSKANAttributionProvider.ProviderId;
}

/// <summary>Reads and writes attribution records as JSON in the persistency service.</summary>
internal static class AttributionRecords
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(AttributionRecords));

    /// <summary>Writes a record. Returns false if this fails.</summary>
    public static bool Persist(this IPersistencyService persistency, string key, object record)
    {
        try
        {
            persistency.SetString(key, JsonConvert.SerializeObject(record), flush: true);
            return true;
        }
        catch (Exception e)
        {
            Logger.Error("Cannot persist app attribution data to disk, exception: {0}", e.Message, e);
            return false;
        }
    }

    /// <summary>Returns a stored record, or null if it is missing or invalid.</summary>
    public static T? Read<T>(this IPersistencyService persistency, string key)
        where T : class
    {
        try
        {
            var json = persistency.GetString(key, null);
            return string.IsNullOrEmpty(json) ? null : JsonConvert.DeserializeObject<T>(json);
        }
        catch (JsonException e)
        {
            Logger.Warn("The attribution record '{0}' cannot be read: {1}", key, e.Message);
            return null;
        }
    }
}
