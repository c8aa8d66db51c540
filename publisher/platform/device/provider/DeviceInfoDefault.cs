/*
 * Supplies neutral answers for every member it overrides, so that callers get a working provider
 * even when no platform type can be created. DeviceInfoBuilder returns it when resolving the type
 * fails. Most answers are constants that mean unknown: UnknownValue for texts, Unknown for enums,
 * empty lists, and 0 or -1 for numbers. Only the locale, the time zone and the generated
 * identifier carry real content, and the identifier is the only state kept.
 */
using System.Globalization;
using Quenza.Core.Util;

namespace Quenza.Core.Platform;

/// <summary>A provider with almost no information about the device. Used if the platform's own provider is missing.</summary>
public class DeviceInfoDefault : DeviceInfoBase
{
    /// <summary>
    /// Null until the identifier is first read. It then keeps the generated ID, so that repeated
    /// reads of the same instance agree.
    /// </summary>
    private string? _deviceUniqueIdentifier;

    /// <summary>
    /// The decorator accepts an empty path as valid, so it reaches callers, who must test for it
    /// before building file names.
    /// </summary>
    public override string PersistentDataPath => "";

    /// <summary>
    /// Unknown lets callers tell missing information apart from notifications that are switched
    /// off.
    /// </summary>
    public override TriState AreRemoteNotificationsEnabled => TriState.Unknown;

    public override TriState AreNotificationsDisplayed => TriState.Unknown;

    public override string CarrierName => DeviceInfoConstants.UnknownValue;

    public override string ConnectionType => DeviceInfoConstants.UnknownValue;

    public override TriState IsAdTrackingEnabled => TriState.Unknown;

    /// <summary>
    /// A culture such as "fr-FR" is returned as it is. The invariant culture has an empty name and
    /// gives "en-US".
    /// </summary>
    public override string LocaleCode => CultureInfo.CurrentCulture.Name is { Length: > 0 } name ? name : "en-US";

    public override string PreferredLanguage => LocaleCode;

    public override string TimeZone
    {
        get
        {
            try
            {
                var id = TimeZoneInfo.Local.Id;
                // .NET can use the ID "Local" when it cannot determine the zone's name, so it
                // identifies no zone. "Europe/Paris" is returned unchanged, while "" and "Local"
                // become the unknown value.
                var isKnown = id.Length > 0 && id != "Local";
                return isKnown ? id : DeviceInfoConstants.UnknownValue;
            }
            catch (Exception)
            {
                // Looking up the local zone can fail on a badly configured system. Catching this
                // here also protects callers that use the class without the decorator.
                return DeviceInfoConstants.UnknownValue;
            }
        }
    }

    public override FormFactor FormFactor => FormFactor.Unknown;

    /// <summary>
    /// With FormFactor fixed to Unknown, this gives AndroidPhone, although Platform is Unknown. A
    /// subclass that reports Tablet gets AndroidTablet.
    /// </summary>
    public override ClientId ClientId => FormFactor == FormFactor.Tablet ? ClientId.AndroidTablet : ClientId.AndroidPhone;

    public override string OperatingSystem => DeviceInfoConstants.UnknownValue;

    public override Platform Platform => Platform.Unknown;

    public override string Manufacturer => DeviceInfoConstants.UnknownValue;

    public override string DeviceModel => DeviceInfoConstants.UnknownValue;

    /// <summary>A random ID that differs for each instance and is not stored.</summary>
    public override string DeviceUniqueIdentifier => _deviceUniqueIdentifier ??= Guid.NewGuid().ToString("D");

    public override string UserAgent => DeviceInfoConstants.UnknownValue;

    public override string DeviceName => DeviceInfoConstants.UnknownValue;

    /// <summary>
    /// 0 stands for an unknown size. It passes the decorator's check for negative values, so no
    /// error is logged.
    /// </summary>
    public override double DeviceMemoryMB => 0;

    public override double CurrentMemoryMB => 0;

    /// <summary>
    /// Here -1 means unknown, because 0 would say that no memory is left. The decorator passes it
    /// on unchanged.
    /// </summary>
    public override double RemainingMemoryMB => -1;

    public override Version? OperatingSystemVersion => null;

    public override string GPUManufacturer => DeviceInfoConstants.UnknownValue;

    public override GPUArchitecture GPUArchitecture => GPUArchitecture.Unknown;

    public override string GPUName => DeviceInfoConstants.UnknownValue;

    public override int GPUMemorySize => 0;

    public override GPUMemoryType GPUMemoryType => GPUMemoryType.Unknown;

    public override string GPUDriverVersion => DeviceInfoConstants.UnknownValue;

    public override string GPUDriverList => DeviceInfoConstants.UnknownValue;

    public override string GraphicsApiName => DeviceInfoConstants.UnknownValue;

    public override string GraphicsApiVersion => DeviceInfoConstants.UnknownValue;

    public override string GraphicsApiFeatureLevel => DeviceInfoConstants.UnknownValue;

    public override IReadOnlyList<string> AudioDevices => [];

    public override string AudioPrimaryInputDevice => DeviceInfoConstants.UnknownValue;

    public override string AudioPrimaryOutputDevice => DeviceInfoConstants.UnknownValue;

    public override string AudioPrimaryOutputChannels => DeviceInfoConstants.UnknownValue;

    public override string CPUManufacturerName => DeviceInfoConstants.UnknownValue;

    public override string CPUArchitectureName => DeviceInfoConstants.UnknownValue;

    public override string CPUProcessorName => DeviceInfoConstants.UnknownValue;

    /// <summary>
    /// The decorator returns this 0 and the core counts below without an error, but does not treat
    /// them as cached. It asks again on each read, which costs little for a constant.
    /// </summary>
    public override int CPUMaxClockSpeedInMhz => 0;

    public override int CPUNumberOfPhysicalCores => 0;

    public override int CPUNumberOfLogicalCores => 0;

    /// <summary>
    /// Means unknown here, not an empty battery. DeviceBatteryChargingStatus is Unknown as well.
    /// </summary>
    public override int DeviceBatteryLevelPercentage => 0;

    public override PowerMode DevicePowerMode => PowerMode.Unknown;

    public override BatteryChargingStatus DeviceBatteryChargingStatus => BatteryChargingStatus.Unknown;

    public override int DisplayCount => 0;

    public override Size VirtualScreenSize => new();

    public override Size MainDisplaySize => new();

    public override Size MainDisplayPhysicalSize => new();

    public override Rect MainDisplayNotchFrame => new();

    public override float MainDisplayDpi => 0;

    public override int MainDisplayRefreshRate => 0;

    public override int ScreenHeight => 0;

    public override int ScreenWidth => 0;

    public override double ScreenDpi => 0;

    public override IReadOnlyList<PhysicalMemoryInfo> PhysicalMemoryInfos => [];

    /// <summary>
    /// Delegates to the method, so a subclass that overrides the method changes both.
    /// </summary>
    public override MemoryUtilizationInfo MemoryUtilizationInfo => GetMemoryUtilizationInfo(MemoryUtilizationCounters.All);

    /// <summary>
    /// The decorator rejects only its marker for a missing temperature, -1000, so this 0 is passed
    /// on to callers.
    /// </summary>
    public override float TemperatureInCelsius => 0;

    public override ThermalState ThermalState => ThermalState.Unknown;

    public override IReadOnlyList<DeviceStorageInfo> DeviceStorageInfos => [];

    public override IReadOnlyList<DeviceControllerInfo> DeviceControllerInfos => [];

    public override string AndroidId => DeviceInfoConstants.UnknownValue;

    public override string AmazonAdvertisingId => DeviceInfoConstants.UnknownValue;

    public override string GoogleAdvertisingId => DeviceInfoConstants.UnknownValue;

    public override string GoogleAppSetId => DeviceInfoConstants.UnknownValue;

    /// <summary>
    /// Returns a completed task, so awaiting it does not wait. -1 lies outside the range of a
    /// percentage and means unknown, as in the decorator after a failure.
    /// </summary>
    public override Task<int> CPULoadPercentage() => Task.FromResult(-1);

    /// <summary>
    /// The counters are ignored, so any selection gives the same empty result.
    /// </summary>
    public override MemoryUtilizationInfo GetMemoryUtilizationInfo(MemoryUtilizationCounters counters) => new();
}
