/*
 * Reports temperature and thermal state, using the general slots after String1, which the
 * constructor fills with the record's name. The state can be given as a named, platform-specific
 * text and also as a plain number; the two properties are stored separately and neither is derived
 * from the other.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the device temperature.</summary>
public class QTrackPerformanceThermal() : QTrackRecord<QTrackCountdetail>(
    new("countdetail.performance_thermal", "1.0.0") { String1 = "performance_thermal" })
{
    // The values are positions in the text list, not a severity scale: AndroidShutdown is 2,
    // AndroidNone 7 and AndroidLight 8. Don't compare them with < or >. The texts mostly equal the
    // member names, but IOSCritical (9) is sent as "iOSCritical".
    public enum EThermalState
    {
        Other = 0,
        Unknown = 1,
        AndroidShutdown = 2,
        AndroidEmergency = 3,
        AndroidCritical = 4,
        AndroidSevere = 5,
        AndroidModerate = 6,
        AndroidNone = 7,
        AndroidLight = 8,
        IOSCritical = 9,
        IOSSerious = 10,
        IOSFair = 11,
        IOSNominal = 12,
        MacOSCritical = 13,
        MacOSSerious = 14,
        MacOSFair = 15,
        MacOSNominal = 16,
        WindowsNonRecoverable = 17,
        WindowsCritical = 18,
        WindowsWarning = 19,
        WindowsSafe = 20,
    }

    public string? TemperatureCelsius { set => Data.String2 = value; }

    public EThermalState ThermalState
    {
        // The texts are in the order of the enum's members.
        set => Data.String3 = GetEnumText(
            (int)value,
            "Other", "Unknown", "AndroidShutdown", "AndroidEmergency", "AndroidCritical", "AndroidSevere", "AndroidModerate", "AndroidNone",
            "AndroidLight", "iOSCritical", "iOSSerious", "iOSFair", "iOSNominal", "MacOSCritical", "MacOSSerious", "MacOSFair",
            "MacOSNominal", "WindowsNonRecoverable", "WindowsCritical", "WindowsWarning", "WindowsSafe");
    }

    public long? ThermalStateNumber { set => Data.Number1 = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}
