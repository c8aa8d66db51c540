using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Sends batches of events about one player. Events that are passed without a batch are put into a single batch.</summary>
public class QLogEventsRequestData(IReadOnlyList<QLogEventBatch> batches, string playerId, string clientId) : URBaseObject
{
    /// <summary>Creates an empty instance, to be filled from JSON.</summary>
    public QLogEventsRequestData()
        : this(Array.Empty<QLogEventBatch>(), "", "")
    {
    }

    public QLogEventsRequestData(QLogEventBatch batch, string playerId, string clientId)
        : this([batch], playerId, clientId)
    {
    }

    public QLogEventsRequestData(IReadOnlyList<QLogEventBatchRecord> records, string playerId, string clientId)
        : this(new QLogEventBatch(records), playerId, clientId)
    {
    }

    public QLogEventsRequestData(QLogEventBatchRecord record, string playerId, string clientId)
        : this([record], playerId, clientId)
    {
    }

    [JsonProperty("batches")]
    public IReadOnlyList<QLogEventBatch> Batches { get; protected set; } = batches;

    [JsonProperty("playerId")]
    public string PlayerId { get; protected set; } = playerId;

    [JsonProperty("clientId")]
    public string ClientId { get; protected set; } = clientId;
}

/// <summary>A batch of events. The publisher uses its ID to detect repeated deliveries.</summary>
public class QLogEventBatch(IReadOnlyList<QLogEventBatchRecord> records) : URBaseObject
{
    [JsonProperty("batchUuid")]
    public string BatchUuid { get; protected set; } = $"{Guid.NewGuid()}";

    [JsonProperty("records")]
    public IReadOnlyList<QLogEventBatchRecord> Records => records;
}

/// <summary>An event in a batch.</summary>
/// <param name="qTrackEvent">The event's type and version.</param>
/// <param name="index">The event's position in the batch, starting at 1.</param>
public class QLogEventBatchRecord(string qTrackEvent, int index = 1) : URBaseObject
{
    [JsonProperty("qtrackEvent")]
    public string QTrackEvent => qTrackEvent;

    [JsonProperty("index")]
    public int Index => index;
}

/// <summary>An event with the player's name, address and language.</summary>
public class QLogEventBatchRecordDemographicPlayer(int index = 1) : QLogEventBatchRecord("demographic.player_demographics.1.0.0", index)
{
    [JsonProperty("firstName")]
    public string? FirstName { get; set; }

    [JsonProperty("lastName")]
    public string? LastName { get; set; }

    [JsonProperty("state", NullValueHandling = NullValueHandling.Ignore)]
    public string? State { get; set; }

    [JsonProperty("country")]
    public string? Country { get; set; }

    [JsonProperty("email")]
    public string? Email { get; set; }

    [JsonProperty("locale")]
    public string? Locale { get; set; }

    [JsonProperty("channel")]
    public string? Channel { get; set; }

    [JsonProperty("clientDeviceTs")]
    public long ClientDeviceTs { get; set; }
}

public class QPostTrackEventsResponse : QApiBaseResponse
{
    /// <summary>The number of batches that the publisher accepted.</summary>
    [JsonProperty("batches")]
    public int Batches { get; protected set; }
}
