using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>An event created from JSON data or from a track call. Must not be used by several threads at the same time.</summary>
public sealed class TrackEvent : TrackEventBase, IEquatable<TrackEvent>
{
    /// <summary>The members that a semi-structured event can have.</summary>
    public static readonly IReadOnlyList<string> SemiStructuredProps =
    [
        TrackServiceConstants.PlayerId,
        TrackServiceConstants.ClientId,
        TrackServiceConstants.OverrideSnid,
        TrackServiceConstants.AppLoadId,
        TrackServiceConstants.ClientDeviceTs,
        TrackServiceConstants.EventData,
    ];

    // Stays the same when the player ID and the app load ID are added later.
    private readonly EventStructureType _structureType;

    // The length of the data passed by the caller, or -1 if nothing has been added to it.
    private int _originalLength = -1;

    /// <param name="serializedData">A complete JSON object. Text without braces makes the event invalid.</param>
    /// <exception cref="ArgumentException">
    /// The object is malformed. The message contains the position. Missing keys, values and closing brackets make the event invalid
    /// instead.
    /// </exception>
    public TrackEvent(string? eventNamespace, string? eventName, string? eventVersion, string? serializedData, bool highPriority)
    {
        var checks = new MultiPreconditions();
        checks.NotNullOrEmpty(eventName, nameof(eventName));
        checks.NotNull(eventVersion, nameof(eventVersion));
        checks.True(IsSerializedDataValid(serializedData), "serializedData is valid");
        if (!checks.IsSuccessful)
        {
            return;
        }

        // JsonFragment reports the position of most errors, but accepts values without keys, which ReadObject detects.
        var dataWithoutBraces = serializedData![1..^1];
        var data = new JsonFragment(dataWithoutBraces);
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
        _structureType = GetStructureType(members!);
    }

    public TrackEvent(string? eventName, string? eventVersion, string? serializedData, bool highPriority)
        : this(null, eventName, eventVersion, serializedData, highPriority)
    {
    }

    public TrackEvent(TrackCallBase? trackCall)
        : this(GetValidCall(trackCall))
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

    /// <summary>
    /// The event's data as members of a JSON object, or null if the event is invalid. Shared with the wrapped track call, if there is one.
    /// </summary>
    public JsonFragment? Data { get; }

    /// <summary>The event's members as passed by the caller, without those added later.</summary>
    internal string OriginalData => _originalLength < 0 ? SerializeData() : SerializeData()[.._originalLength];

    public static bool operator ==(TrackEvent? left, TrackEvent? right) => left?.Equals(right) ?? right is null;

    public static bool operator !=(TrackEvent? left, TrackEvent? right) => !(left == right);

    /// <summary>Returns whether a string begins and ends like a JSON object.</summary>
    public static bool IsSerializedDataValid(string? data) => data is ['{', .., '}'];

    /// <summary>Sets the batch UUID and index that the server uses to recognise the event.</summary>
    public void BatchUuidAndIndex(string? batchUuid, int index)
    {
        BatchUuid = batchUuid;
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

    /// <summary>Creates an event from a valid track call.</summary>
    internal static TrackEvent Wrap(JsonTrackCall call) => new(call);

    internal static Dictionary<string, object?>? ReadObject(string text) => Json.Deserialize(text) as Dictionary<string, object?>;

    /// <summary>
    /// Adds a member to the event's data, unless the data already contains the key. Must only be called for valid events.
    /// </summary>
    internal void PutIfAbsent(string key, string value)
    {
        // Most data does not contain the key at all, and this text search is much faster than parsing.
        var containsKey = Data!.Contains($"\"{key}\":") && ReadObject($"{{{Data}}}")?.ContainsKey(key) == true;
        if (containsKey)
        {
            return;
        }

        if (_originalLength < 0)
        {
            _originalLength = Data.Length;
        }

        Data.Put(key, value);
    }

    private static JsonTrackCall? GetValidCall(TrackCallBase? trackCall)
    {
        var checks = new MultiPreconditions();
        checks.NotNull(trackCall, nameof(trackCall));
        checks.True(trackCall is JsonTrackCall { IsValid: true }, "trackCall.IsValid");
        return checks.IsSuccessful ? (JsonTrackCall)trackCall! : null;
    }

    private static EventStructureType GetStructureType(Dictionary<string, object?> members)
    {
        if (members.GetValueOrDefault(TrackServiceConstants.EventData) == null)
        {
            return EventStructureType.Structured;
        }

        var isSemiStructured = members.Keys.All(SemiStructuredProps.Contains);
        return isSemiStructured ? EventStructureType.SemiStructured : EventStructureType.Extension;
    }
}
