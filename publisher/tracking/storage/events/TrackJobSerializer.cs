using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Converts events to lines of text and back.</summary>
/// <remarks>
/// A line consists of a JSON object, a comma, the type of the track call if the event wraps one, and the format version. Lines from older
/// releases, which have no version, can still be read.
/// </remarks>
public class TrackJobSerializer : IJobSerializer<TrackEventBase>
{
    private const string Version1 = "v1";
    private const string Version2 = "v2";
    private const string KeyTrackCall = "trackCall";
    private const string KeyTrackEvent = "trackEvent";
    private const string KeyIsAutoColected = "isAutoCollected";
    private const string KeyEventNamespace = "eventNamespace";
    private const string KeyEventName = "eventName";
    private const string KeyEventVersion = "eventVersion";
    private const string KeyIsHighPriorityEvent = "isHPEvent";
    private const string KeyBatchUuid = "bUuid";
    private const string KeyBatchIndex = "bIndex";
    private const string KeyTag = "tag";
    private const char AdditionalAttributesDelimiter = '|';

    private readonly TrackCallFactoryBase? _trackCallFactory;

    public TrackJobSerializer(TrackCallFactoryBase? trackCallFactory) =>
        _trackCallFactory = Preconditions.NotNull(trackCallFactory, nameof(trackCallFactory)) ? trackCallFactory : null;

    public string? Serialize(TrackEventBase? job)
    {
        if (!Preconditions.NotNull(job, nameof(job)))
        {
            return null;
        }

        return job!.TrackCall == null ? SerializeV2(job) : SerializeV1(job.TrackCall);
    }

    /// <param name="additional">The type of the track call and the format version, separated by '|'.</param>
    public TrackEventBase? Deserialize(string? data, string? additional)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(data, nameof(data));
        checks.NotNull(additional, nameof(additional));
        if (!checks.IsSuccessful)
        {
            return null;
        }

        var attributes = additional!.Split(AdditionalAttributesDelimiter);
        if (!Preconditions.True(
            attributes.Length is 1 or 2, "invalid additional attributes count; expected = 1 or 2, actual = {0}", attributes.Length))
        {
            return null;
        }

        // Lines from older releases contain only the type of the track call.
        var trackEvent = attributes switch
        {
            [var type] => WrapTrackCall(_trackCallFactory?.FromString(data, type, TrackCallTag.None)),
            [var type, Version1] => WrapTrackCall(DeserializeV1(data!, type)),
            [_, Version2] => DeserializeV2(data!),
            _ => RejectInvalidVersion(attributes[1]),
        };

        // Release the buffer while loading, so that the frame in which the event is queued takes less time.
        trackEvent?.Data?.ReleaseBuffer();
        return trackEvent;
    }

    public bool IsValid(TrackEventBase job) => job.IsValid();

    /// <summary>Returns the batch UUID and index that the server uses to recognise the event. Assigns them if they are missing.</summary>
    public JobId GetOrAssignJobId(TrackEventBase job, out bool isNew)
    {
        isNew = string.IsNullOrEmpty(job.BatchUuid) || job.BatchIndex < 0;
        if (isNew)
        {
            ((TrackEvent)job).SetBatchUuidAndIndex(Guid.NewGuid().ToString(), 0);
        }

        return new JobId(job.BatchUuid!, job.BatchIndex);
    }

    private static string SerializeV1(TrackCallBase trackCall)
    {
        var writer = new AsciiJsonWriter();
        writer.Put(KeyTrackCall, trackCall.SerializeData());
        if (!string.IsNullOrEmpty(trackCall.BatchUuid))
        {
            writer.Put(KeyIsAutoColected, trackCall.IsAutoCollected);
            writer.Put(KeyBatchUuid, trackCall.BatchUuid);
            writer.Put(KeyBatchIndex, trackCall.BatchIndex);
        }

        if (trackCall.Tag != TrackCallTag.None)
        {
            writer.Put(KeyTag, (int)trackCall.Tag);
        }

        // A line consists of the JSON object, a comma, the type of the track call and the format version.
        return writer.CloseWithSuffix($",{trackCall.TrackType}{AdditionalAttributesDelimiter}{Version1}");
    }

    private static string SerializeV2(TrackEventBase trackEvent)
    {
        var writer = new AsciiJsonWriter();
        writer.Put(KeyEventNamespace, trackEvent.EventNamespace);
        writer.Put(KeyEventName, trackEvent.EventName);
        writer.Put(KeyEventVersion, trackEvent.EventVersion);
        writer.Put(KeyIsAutoColected, trackEvent.IsAutoCollected);
        writer.Put(KeyIsHighPriorityEvent, trackEvent.HighPriority);
        writer.Put(KeyTrackEvent, trackEvent.SerializeData());
        if (!string.IsNullOrEmpty(trackEvent.BatchUuid))
        {
            writer.Put(KeyBatchUuid, trackEvent.BatchUuid);
            writer.Put(KeyBatchIndex, trackEvent.BatchIndex);
        }

        // A line consists of the JSON object, a comma, an empty call type and the format version.
        return writer.CloseWithSuffix($",{AdditionalAttributesDelimiter}{Version2}");
    }

    private static TrackEvent? RejectInvalidVersion(string version)
    {
        Preconditions.True(false, "invalid version; expected = {0}, actual = {1}", $"{Version1} or {Version2}", version);
        return null;
    }

    private static TrackEvent? WrapTrackCall(TrackCallBase? trackCall) => trackCall switch
    {
        null => null,
        JsonTrackCall { IsValid: true } call => TrackEvent.Wrap(call),
        _ => new TrackEvent(trackCall),
    };

    private static Dictionary<string, object?>? ReadObject(string data, string version)
    {
        var members = Json.Deserialize(data) as Dictionary<string, object?>;
        return Preconditions.True(members != null, "Json.Deserialize({0}/data) is Dictionary<string, object>", version) ? members : null;
    }

    private static JobId? ReadJobId(Dictionary<string, object?> members)
    {
        var uuid = CollectionsUtil.GetString(members, KeyBatchUuid, defaultValue: null);
        var index = CollectionsUtil.GetInt(members, KeyBatchIndex, -1);
        return string.IsNullOrEmpty(uuid) || index < 0 ? null : new JobId(uuid, index);
    }

    private static TrackEvent? DeserializeV2(string data)
    {
        var members = ReadObject(data, Version2);
        if (members == null)
        {
            return null;
        }

        var eventMembers = CollectionsUtil.GetString(members, KeyTrackEvent, defaultValue: "");
        var trackEvent = new TrackEvent(
            CollectionsUtil.GetString(members, KeyEventNamespace, defaultValue: null),
            CollectionsUtil.GetString(members, KeyEventName, defaultValue: ""),
            CollectionsUtil.GetString(members, KeyEventVersion, defaultValue: ""),
            serializedData: $"{{{eventMembers}}}",
            CollectionsUtil.GetBool(members, KeyIsHighPriorityEvent, defaultValue: false))
        {
            IsAutoCollected = CollectionsUtil.GetBool(members, KeyIsAutoColected, defaultValue: false),
        };

        var jobId = ReadJobId(members);
        if (jobId != null)
        {
            trackEvent.BatchUuidAndIndex(jobId.Value.BatchUuid, jobId.Value.BatchIndex);
        }

        return trackEvent;
    }

    private TrackCallBase? DeserializeV1(string data, string type)
    {
        var members = ReadObject(data, Version1);
        if (members == null || _trackCallFactory == null)
        {
            return null;
        }

        var serializedCall = CollectionsUtil.GetString(members, KeyTrackCall, defaultValue: "");
        var tag = (TrackCallTag)CollectionsUtil.GetInt(members, KeyTag, defaultValue: 0);
        var isAutoCollected = CollectionsUtil.GetBool(members, KeyIsAutoColected, defaultValue: false);

        var jobId = ReadJobId(members);
        if (jobId == null)
        {
            return _trackCallFactory.FromString(serializedCall, type, tag, isAutoCollected);
        }

        return _trackCallFactory.FromString(serializedCall, type, jobId.Value.BatchUuid, jobId.Value.BatchIndex, tag, isAutoCollected);
    }
}
