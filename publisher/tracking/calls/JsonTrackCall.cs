using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// An event in the format of the older tracking API ("track call"), stored as JSON. Must not be used by several threads at the same time.
/// </summary>
public class JsonTrackCall : TrackCallBase, IEquatable<JsonTrackCall>
{
    /// <param name="json">The members of a JSON object, without its braces. Anything else makes the call invalid.</param>
    public JsonTrackCall(JsonFragment? json, string? type, TrackCallTag tag, bool isAutoCollected = false)
    {
        IsAutoCollected = isAutoCollected;
        var checks = new MultiPreconditions();
        checks.NotNull(json, nameof(json));
        checks.NotNullOrEmpty(type, "!string.IsNullOrEmpty(type)");
        if (checks.IsSuccessful && Preconditions.True(AreMembersComplete(json!.ToString()), "serializedData is valid"))
        {
            Json = json;
            TrackType = type;
            Tag = tag;
        }
    }

    public JsonTrackCall(
        JsonFragment? json, string? type, string? batchUuid, int batchIndex, TrackCallTag tag, bool isAutoCollected = false)
        : this(json, type, tag, isAutoCollected)
    {
        var checks = new MultiPreconditions();
        checks.NotNullOrEmpty(batchUuid, nameof(batchUuid));
        checks.True(batchIndex >= 0, "batchIndex >= 0");
        if (checks.IsSuccessful)
        {
            BatchUuid = batchUuid;
            BatchIndex = batchIndex;
        }
    }

    /// <summary>Creates a track call from JSON that the SDK itself has written. The JSON is not validated.</summary>
    internal JsonTrackCall(JsonFragment json, TrackApi api)
    {
        Json = json;
        TrackType = api.TrackType;
    }

    /// <summary>Creates a copy of a valid track call.</summary>
    internal JsonTrackCall(JsonTrackCall other)
    {
        Json = new JsonFragment();
        Json.Write(other.Json!);
        TrackType = other.TrackType;
        BatchUuid = other.BatchUuid;
        BatchIndex = other.BatchIndex;
        IsAutoCollected = other.IsAutoCollected;
        Tag = other.Tag;
    }

    /// <summary>The fields of the call, or null if the call is invalid.</summary>
    public JsonFragment? Json { get; }

    public override bool IsValid => Json != null;

    public static bool operator ==(JsonTrackCall? left, JsonTrackCall? right) => left?.Equals(right) ?? right is null;

    public static bool operator !=(JsonTrackCall? left, JsonTrackCall? right) => !(left == right);

    /// <summary>Returns whether a string looks like the members of a JSON object. An empty string is valid.</summary>
    public static bool IsSerializedDataValid(string? data) => string.IsNullOrEmpty(data) || data[0] == '"';

    public override string SerializeData() => Json?.ToString() ?? "";

    public override string ToString() => SerializeData();

    public virtual bool Equals(JsonTrackCall? other) => other is not null && Equals(Json, other.Json) && TrackType == other.TrackType;

    public override bool Equals(object? obj) => Equals(obj as JsonTrackCall);

    public override int GetHashCode() => Json?.GetHashCode() ?? 0;

    /// <summary>Returns whether a string contains only complete JSON members. Others would make the whole request unreadable.</summary>
    private static bool AreMembersComplete(string data) => IsSerializedDataValid(data) && TrackEvent.ReadObject($"{{{data}}}") != null;
}
