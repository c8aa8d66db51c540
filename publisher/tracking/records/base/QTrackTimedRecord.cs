using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A general record that contains its creation time.</summary>
public abstract class QTrackTimedRecord : QTrackBaseRecord
{
    private protected QTrackTimedRecord(string? eventName, string? eventVersion)
        : base(eventName, eventVersion) => ClientDeviceTs = TimeUtil.CurrentTimestamp();

    /// <summary>The time of the event, in seconds. Only events created without a record have a time in milliseconds.</summary>
    public long? ClientDeviceTs { set => Put("clientDeviceTs", value); }
}
