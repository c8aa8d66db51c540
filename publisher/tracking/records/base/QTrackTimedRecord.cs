using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Base class of event records that contain the time of the event.</summary>
public abstract class QTrackTimedRecord : QTrackBaseRecord
{
    private protected QTrackTimedRecord(string? eventName, string? eventVersion)
        : base(eventName, eventVersion) => ClientDeviceTs = TimeUtil.CurrentTimestamp();

    /// <summary>The time of the event, as a Unix timestamp in seconds.</summary>
    /// <remarks>In all other events, the time is in milliseconds.</remarks>
    public long? ClientDeviceTs { set => Put("clientDeviceTs", value); }
}
