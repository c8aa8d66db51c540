using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>An event with JSON data of its own, or with that of a legacy call. Used by one thread at a time.</summary>
public sealed class TrackEvent : TrackEventBase, IEquatable<TrackEvent>
{
    /// <summary>All that a semi-structured event may hold.</summary>
    public static readonly IReadOnlyList<string> SemiStructuredProps =
    [
        TrackServiceConstants.PlayerId,
        TrackServiceConstants.ClientId,
        TrackServiceConstants.OverrideSnid,
        TrackServiceConstants.AppLoadId,
        TrackServiceConstants.ClientDeviceTs,
        TrackServiceConstants.EventData,
    ];

    // What is added later, the ids of player and load, changes nothing about it.
    private readonly EventStructureType _structureType;

    // How much of the data the caller gave; -1 while nothing was added.
    private int _givenLength = -1;

    /// <param name="serializedData">A whole JSON object; with anything else the event is invalid.</param>
    /// <exception cref="ArgumentException">The object is malformed; the message says where.</exception>
    public TrackEvent(string? eventNamespace, string? eventName, string? eventVersion, string? serializedData, bool highPriority)
    {
        var checks = new MultiPreconditions();
        checks.NotNullOrEmpty(eventName, "eventName");
        checks.NotNull(eventVersion, "eventVersion");
        checks.True(IsSerializedDataValid(serializedData), "serializedData is valid");
        if (!checks.IsSuccessful)
        {
            return;
        }

        // It finds most faults and names them, but takes values without keys.
        var data = new JsonFragment(serializedData![1..^1]);
        var members = ReadObject(serializedData);
        if (!Preconditions.True(members != null, "serializedData is valid"))
        {
            return;
        }

        EventNamespace = eventNamespace;
        EventName = eventName;
        EventVersion = eventVersion;
        HighPriority = highPriority;
        BatchUuid = "";
        BatchIndex = -1;
        Data = data;
        _structureType = Classify(members!);
    }

    public TrackEvent(string? eventName, string? eventVersion, string? serializedData, bool highPriority)
        : this(null, eventName, eventVersion, serializedData, highPriority)
    {
    }

    public TrackEvent(TrackCallBase? trackCall)
        : this(Check(trackCall))
    {
    }

    private TrackEvent(JsonTrackCall? call)
    {
        if (call == null)
        {
            return;
        }

        EventName = call.TrackType;
        EventVersion = "";
        IsAutoCollected = call.IsAutoCollected;
        BatchUuid = call.BatchUuid;
        BatchIndex = call.BatchIndex;
        TrackCall = call;
        Data = call.Json;
    }

    /// <summary>The members of the data, shared with the wrapped call; none when the event is invalid.</summary>
    public JsonFragment? Data { get; }

    /// <summary>The members as the caller gave them.</summary>
    internal string GivenData => _givenLength < 0 ? SerializeData() : SerializeData()[.._givenLength];

    public static bool operator ==(TrackEvent? left, TrackEvent? right) => left?.Equals(right) ?? right is null;

    public static bool operator !=(TrackEvent? left, TrackEvent? right) => !(left == right);

    /// <summary>Whether a text looks like a JSON object from outside.</summary>
    public static bool IsSerializedDataValid(string? data) => data is ['{', .., '}'];

    /// <summary>Names the event for the server.</summary>
    public void BatchUuidAndIndex(string? bUuid, int index)
    {
        BatchUuid = bUuid;
        BatchIndex = index;
    }

    public override EventStructureType StructureType() => _structureType;

    public override bool IsValid() => Data != null;

    public override string SerializeData() => Data?.ToString() ?? "";

    public override string ToString() => SerializeData();

    public bool Equals(TrackEvent? other) =>
        ReferenceEquals(this, other)
        || (other is not null && EventName == other.EventName && EventVersion == other.EventVersion && Equals(Data, other.Data));

    public override bool Equals(object? obj) => Equals(obj as TrackEvent);

    public override int GetHashCode() => HashCode.Combine(Data, EventName, EventVersion);

    /// <summary>Wraps a call that is known to be valid.</summary>
    internal static TrackEvent Wrap(JsonTrackCall call) => new(call);

    internal static Dictionary<string, object?>? ReadObject(string text) => Json.Deserialize(text) as Dictionary<string, object?>;

    /// <summary>Adds a member to valid data, unless the data brings it.</summary>
    internal void PutIfAbsent(string key, string value)
    {
        // Most data does not hold the key anywhere, which is quickly seen.
        if (!Data!.Contains($"\"{key}\":") || ReadObject($"{{{Data}}}")?.ContainsKey(key) != true)
        {
            _givenLength = _givenLength < 0 ? Data.Length : _givenLength;
            Data.Put(key, value);
        }
    }

    private static JsonTrackCall? Check(TrackCallBase? trackCall)
    {
        var checks = new MultiPreconditions();
        checks.NotNull(trackCall, "trackCall");
        checks.True(trackCall is JsonTrackCall { IsValid: true }, "trackCall.IsValid");
        return checks.IsSuccessful ? (JsonTrackCall)trackCall! : null;
    }

    private static EventStructureType Classify(Dictionary<string, object?> members)
    {
        if (members.GetValueOrDefault(TrackServiceConstants.EventData) == null)
        {
            return EventStructureType.Structured;
        }

        return members.Keys.All(SemiStructuredProps.Contains) ? EventStructureType.SemiStructured : EventStructureType.Extension;
    }
}
