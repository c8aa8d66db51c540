using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Builds an event from individual values. Must not be used by several threads at the same time.</summary>
public partial class TrackEventBuilder
{
    private readonly string? _eventNamespace;
    private readonly string? _eventName;
    private readonly string? _eventVersion;
    private readonly SortedDictionary<string, object>? _data;
    private bool _isHighPriority;
    private bool _isAutoCollected;
    private long? _clientDeviceTs;

    public TrackEventBuilder(string? eventName, string? eventVersion)
        : this(null, eventName, eventVersion)
    {
    }

    public TrackEventBuilder(string? eventNamespace, string? eventName, string? eventVersion)
    {
        var checks = new MultiPreconditions();
        checks.NotNullOrEmpty(eventName, nameof(eventName));
        checks.NotNull(eventVersion, nameof(eventVersion));
        if (checks.IsSuccessful)
        {
            _eventNamespace = eventNamespace;
            _eventName = eventName;
            _eventVersion = eventVersion;

            // The event's data is sent in this order, which differs from the ordinal one.
            _data = new SortedDictionary<string, object>(StringComparer.InvariantCulture);
        }
    }

    /// <summary>Whether to log the full text of data that does not look like a JSON object.</summary>
    public static bool LogBadDataErrorsEnabled { get; set; }

    /// <summary>Formats a dictionary for the log, for example "a=1,b=True".</summary>
    public static string DictionaryToString(IDictionary<string, object>? dictionary) =>
        dictionary == null ? "" : string.Join(',', dictionary.Select(static entry => $"{entry.Key}={entry.Value}"));

    public TrackEventBuilder HighPriority()
    {
        _isHighPriority = true;
        return this;
    }

    /// <summary>Sets the time of the event as a Unix timestamp in milliseconds, unless the event data already contains a time.</summary>
    /// <remarks>If the event has no time at all, <see cref="Build"/> uses the current time.</remarks>
    public TrackEventBuilder ClientDeviceTs(long? ts)
    {
        _clientDeviceTs = ts;
        return this;
    }

    /// <summary>Creates the event, or returns null if there is no data.</summary>
    public TrackEventBase? Build()
    {
        if (!Preconditions.True(_data is { Count: > 0 }, "track data is valid"))
        {
            return null;
        }

        _data!.TryAdd(TrackServiceConstants.ClientDeviceTs, _clientDeviceTs ?? TimeUtil.CurrentTimeStampInMilliseconds());
        var serializedData = Json.Serialize(_data);
        if (LogBadDataErrorsEnabled && !TrackEvent.IsSerializedDataValid(serializedData))
        {
            Log<TrackEventBuilder>.Error("TrackEventBase.Build formed invalid data:" + DictionaryToString(_data));
        }

        return new TrackEvent(_eventNamespace, _eventName, _eventVersion, serializedData, _isHighPriority)
        {
            IsAutoCollected = _isAutoCollected,
        };
    }

    internal TrackEventBuilder IsAutoCollected(bool autoCollected)
    {
        _isAutoCollected = autoCollected;
        return this;
    }
}
