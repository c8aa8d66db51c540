using Newtonsoft.Json;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>When and with which attribution this installation began.</summary>
public class KRVNAppAttributionData
{
    /// <summary>In seconds since 1970.</summary>
    [JsonProperty("fit")]
    public long FirstInstallTime;

    [JsonProperty("systemVersion")]
    public KRVNAttributionSystemVersion SystemVersion;
}

/// <summary>Marks what attribution providers keep.</summary>
public interface IAttributionProviderData;

/// <summary>How far the attribution at one provider has come.</summary>
public class KRVNAppAttributionProviderData : IAttributionProviderData
{
    [JsonProperty("id")]
    public string? ProviderId;

    /// <summary>When the player is expected to be attributed, in seconds since 1970, or -1.</summary>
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

/// <summary>Keeps the records of the attribution between starts.</summary>
internal static class AttributionRecords
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(AttributionRecords));

    /// <summary>False when the record could not be written.</summary>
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

    /// <summary>None without a record that can be read.</summary>
    public static T? Read<T>(this IPersistencyService persistency, string key)
        where T : class
    {
        try
        {
            return persistency.GetString(key, null) is { Length: > 0 } text ? JsonConvert.DeserializeObject<T>(text) : null;
        }
        catch (JsonException e)
        {
            Logger.Warn("The attribution record '{0}' cannot be read: {1}", key, e.Message);
            return null;
        }
    }
}
