using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Puts an event together from single values. Used by one thread at a time.</summary>
public partial class TrackEventBuilder
{
    private readonly string? _eventNamespace;
    private readonly string? _eventName;
    private readonly string? _eventVersion;
    private readonly SortedDictionary<string, object>? _data;
    private bool _highPriority;
    private bool _isAutoCollected;
    private long? _clientDeviceTs;

    public TrackEventBuilder(string? eventName, string? eventVersion)
        : this(null, eventName, eventVersion)
    {
    }

    public TrackEventBuilder(string? eventNamespace, string? eventName, string? eventVersion)
    {
        var checks = new MultiPreconditions();
        checks.NotNullOrEmpty(eventName, "eventName");
        checks.NotNull(eventVersion, "eventVersion");
        if (checks.IsSuccessful)
        {
            _eventNamespace = eventNamespace;
            _eventName = eventName;
            _eventVersion = eventVersion;
            _data = new SortedDictionary<string, object>(StringComparer.InvariantCulture);
        }
    }

    /// <summary>Whether data that does not look like an object is logged as a whole.</summary>
    public static bool LogBadDataErrorsEnabled { get; set; }

    /// <summary>A map for a log line: "a=1,b=True".</summary>
    public static string DictionaryToString(IDictionary<string, object>? dictionary) =>
        dictionary == null ? "" : string.Join(',', dictionary.Select(static entry => $"{entry.Key}={entry.Value}"));

    public TrackEventBuilder HighPriority()
    {
        _highPriority = true;
        return this;
    }

    /// <summary>When the event happened, in milliseconds; the time of building when this and the data say nothing.</summary>
    public TrackEventBuilder ClientDeviceTs(long? ts)
    {
        _clientDeviceTs = ts;
        return this;
    }

    /// <summary>The event, or none when there is no data.</summary>
    public TrackEventBase? Build()
    {
        if (!Preconditions.True(_data is { Count: > 0 }, "track data is valid"))
        {
            return null;
        }

        _data!.TryAdd(TrackServiceConstants.ClientDeviceTs, _clientDeviceTs ?? TimeUtil.CurrentTimeStampInMilliseconds());
        var text = Json.Serialize(_data);
        if (LogBadDataErrorsEnabled && !TrackEvent.IsSerializedDataValid(text))
        {
            Log<TrackEventBuilder>.Error("TrackEventBase.Build formed invalid data:" + DictionaryToString(_data));
        }

        return new TrackEvent(_eventNamespace, _eventName, _eventVersion, text, _highPriority) { IsAutoCollected = _isAutoCollected };
    }

    internal TrackEventBuilder IsAutoCollected(bool autoCollected)
    {
        _isAutoCollected = autoCollected;
        return this;
    }
}
