/*
 * Reports charge, status and power mode in a general payload whose String1 already holds the
 * record's name, so the texts here use String2 and String3.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the battery state.</summary>
public class QTrackPerformanceBattery() : QTrackRecord<QTrackCountdetail>(
    new("countdetail.performance_battery", "1.0.0") { String1 = "performance_battery" })
{
    // Unknown is 3, not 0, so a default value of this enum means PowerSaver and would be sent as
    // "power_saver".
    public enum EPowerSetting
    {
        PowerSaver = 0,
        Balanced = 1,
        HighPerformance = 2,
        Unknown = 3,
    }

    public long? BatteryRemainingPercent { set => Data.Number1 = value; }

    public string? BatteryStatus { set => Data.String2 = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }

    public EPowerSetting PowerSetting
    {
        set => Data.String3 = GetEnumText(
            (int)value,
            "power_saver", "balanced", "high_performance", "unknown");
    }
}
