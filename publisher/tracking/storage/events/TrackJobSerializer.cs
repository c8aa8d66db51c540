using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Writes an event as a JSON object, a comma, the type of its legacy call if it carries one, and the version of the line. Lines of older
/// releases, which had no version, are still read.
/// </summary>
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
        _trackCallFactory = Preconditions.NotNull(trackCallFactory, "trackCallFactory") ? trackCallFactory : null;

    public string? Serialize(TrackEventBase? job) => job switch
    {
        _ when !Preconditions.NotNull(job, "job") => null,
        { TrackCall: { } call } => SerializeV1(call),
        _ => SerializeV2(job!),
    };

    public TrackEventBase? Deserialize(string? data, string? additional)
    {
        if (!(Preconditions.NotNull(data, "data") & Preconditions.NotNull(additional, "additional")))
        {
            return null;
        }

        var attributes = additional!.Split(AdditionalAttributesDelimiter);
        if (!Preconditions.True(
            attributes.Length is 1 or 2, "invalid additional attributes count; expected = 1 or 2, actual = {0}", attributes.Length))
        {
            return null;
        }

        var trackEvent = attributes switch
        {
            [var type] => Wrap(_trackCallFactory?.FromString(data, type, TrackCallTag.None)),
            [var type, Version1] => Wrap(DeserializeV1(data!, type)),
            [_, Version2] => DeserializeV2(data!),
            _ => Refuse(attributes[1]),
        };

        // Here rather than in the frame that takes it over.
        trackEvent?.Data?.ReleaseBuffer();
        return trackEvent;
    }

    public bool IsValid(TrackEventBase job) => job.IsValid();

    /// <summary>The batch uuid and index under which the server knows the event.</summary>
    public JobStamp GetStamp(TrackEventBase job, out bool isNew)
    {
        isNew = string.IsNullOrEmpty(job.BatchUuid) || job.BatchIndex < 0;
        if (isNew)
        {
            ((TrackEvent)job).Stamp(Guid.NewGuid().ToString(), 0);
        }

        return new JobStamp(job.BatchUuid!, job.BatchIndex);
    }

    private static string SerializeV1(TrackCallBase trackCall)
    {
        var line = new AsciiObject();
        line.Put(KeyTrackCall, trackCall.SerializeData());
        if (!string.IsNullOrEmpty(trackCall.BatchUuid))
        {
            line.Put(KeyIsAutoColected, trackCall.IsAutoCollected);
            line.Put(KeyBatchUuid, trackCall.BatchUuid);
            line.Put(KeyBatchIndex, trackCall.BatchIndex);
        }

        if (trackCall.Tag != TrackCallTag.None)
        {
            line.Put(KeyTag, (int)trackCall.Tag);
        }

        return line.End($",{trackCall.TrackType}{AdditionalAttributesDelimiter}{Version1}");
    }

    private static string SerializeV2(TrackEventBase trackEvent)
    {
        var line = new AsciiObject();
        line.Put(KeyEventNamespace, trackEvent.EventNamespace);
        line.Put(KeyEventName, trackEvent.EventName);
        line.Put(KeyEventVersion, trackEvent.EventVersion);
        line.Put(KeyIsAutoColected, trackEvent.IsAutoCollected);
        line.Put(KeyIsHighPriorityEvent, trackEvent.HighPriority);
        line.Put(KeyTrackEvent, trackEvent.SerializeData());
        if (!string.IsNullOrEmpty(trackEvent.BatchUuid))
        {
            line.Put(KeyBatchUuid, trackEvent.BatchUuid);
            line.Put(KeyBatchIndex, trackEvent.BatchIndex);
        }

        return line.End(",|v2");
    }

    private static TrackEvent? Refuse(string version)
    {
        Preconditions.True(false, "invalid version; expected = {0}, actual = {1}", $"{Version1} or {Version2}", version);
        return null;
    }

    private static TrackEvent? Wrap(TrackCallBase? trackCall) => trackCall switch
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

    private static (string? Uuid, int Index)? ReadStamp(Dictionary<string, object?> members) =>
        (CollectionsUtil.GetString(members, KeyBatchUuid, null), CollectionsUtil.GetInt(members, KeyBatchIndex, -1)) switch
        {
            ({ Length: > 0 } uuid, >= 0 and var index) => (uuid, index),
            _ => null,
        };

    private static TrackEvent? DeserializeV2(string data)
    {
        if (ReadObject(data, Version2) is not { } members)
        {
            return null;
        }

        var trackEvent = new TrackEvent(
            CollectionsUtil.GetString(members, KeyEventNamespace, null),
            CollectionsUtil.GetString(members, KeyEventName, ""),
            CollectionsUtil.GetString(members, KeyEventVersion, ""),
            $"{{{CollectionsUtil.GetString(members, KeyTrackEvent, "")}}}",
            CollectionsUtil.GetBool(members, KeyIsHighPriorityEvent, false))
        {
            IsAutoCollected = CollectionsUtil.GetBool(members, KeyIsAutoColected, false),
        };
        if (ReadStamp(members) is var (uuid, index))
        {
            trackEvent.BatchUuidAndIndex(uuid, index);
        }

        return trackEvent;
    }

    private TrackCallBase? DeserializeV1(string data, string type)
    {
        if (ReadObject(data, Version1) is not { } members)
        {
            return null;
        }

        var source = CollectionsUtil.GetString(members, KeyTrackCall, "");
        var tag = (TrackCallTag)CollectionsUtil.GetInt(members, KeyTag, 0);
        var isAutoCollected = CollectionsUtil.GetBool(members, KeyIsAutoColected, false);
        return ReadStamp(members) is var (uuid, index)
            ? _trackCallFactory?.FromString(source, type, uuid, index, tag, isAutoCollected)
            : _trackCallFactory?.FromString(source, type, tag, isAutoCollected);
    }
}
