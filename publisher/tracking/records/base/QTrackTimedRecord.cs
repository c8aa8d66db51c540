using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A general record that knows when it was made.</summary>
public abstract class QTrackTimedRecord : QTrackBaseRecord
{
    private protected QTrackTimedRecord(string? eventName, string? eventVersion)
        : base(eventName, eventVersion) => ClientDeviceTs = TimeUtil.CurrentTimestamp();

    /// <summary>In seconds, although events that say nothing themselves get milliseconds.</summary>
    public long? ClientDeviceTs { set => Put("clientDeviceTs", value); }
}
