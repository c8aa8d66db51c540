using Quenza.Core.Util;

namespace Quenza.Core.Platform;

/// <summary>Provides device information to all SDK packages.</summary>
/// <remarks>
/// An unavailable value is <see cref="DeviceInfoConstants.UnknownValue"/>, an enum member named Unknown, 0 or -1. There is one instance in
/// the dependency container. Callers must not modify the objects that it returns.
/// </remarks>
public abstract class DeviceInfoBase
{
    /// <summary>A writable folder for the SDK's files.</summary>
    public abstract string PersistentDataPath { get; }

    /// <summary>Whether the program is allowed to receive and show push notifications.</summary>
    public abstract TriState AreRemoteNotificationsEnabled { get; }

    public abstract TriState AreNotificationsDisplayed { get; }

    /// <summary>The name of the mobile network operator.</summary>
    public abstract string CarrierName { get; }

    /// <summary>The type of the current network connection, as named by the platform.</summary>
    public abstract string ConnectionType { get; }

    /// <summary>Whether the device's owner allows advertising tracking.</summary>
    public abstract TriState IsAdTrackingEnabled { get; }

    public abstract string LocaleCode { get; }

    public abstract string PreferredLanguage { get; }

    public abstract string TimeZone { get; }

    public abstract FormFactor FormFactor { get; }

    /// <summary>The publisher's ID for this type of client.</summary>
    public abstract ClientId ClientId { get; }

    public abstract string OperatingSystem { get; }

    public abstract Platform Platform { get; }

    public abstract string Manufacturer { get; }

    public abstract string DeviceModel { get; }

    /// <summary>A stable ID for this installation on this device.</summary>
    public abstract string DeviceUniqueIdentifier { get; }

    public abstract string UserAgent { get; }

    /// <summary>The device name as shown to the device's owner.</summary>
    public abstract string DeviceName { get; }

    public abstract double DeviceMemoryMB { get; }

    /// <summary>The memory currently used by the program, in megabytes.</summary>
    public abstract double CurrentMemoryMB { get; }

    public abstract double RemainingMemoryMB { get; }

    public abstract Version? OperatingSystemVersion { get; }

    public abstract string GPUManufacturer { get; }

    public abstract GPUArchitecture GPUArchitecture { get; }

    public abstract string GPUName { get; }

    /// <summary>The GPU's memory in megabytes.</summary>
    public abstract int GPUMemorySize { get; }

    public abstract GPUMemoryType GPUMemoryType { get; }

    public abstract string GPUDriverVersion { get; }

    public abstract string GPUDriverList { get; }

    /// <summary>The name of the graphics API: "direct_3d", "open_gl", "metal", "vulkan", "switch" or "playstation".</summary>
    public abstract string GraphicsApiName { get; }

    public abstract string GraphicsApiVersion { get; }

    public abstract string GraphicsApiFeatureLevel { get; }

    public abstract IReadOnlyList<string> AudioDevices { get; }

    public abstract string AudioPrimaryInputDevice { get; }

    public abstract string AudioPrimaryOutputDevice { get; }

    public abstract string AudioPrimaryOutputChannels { get; }

    public abstract string CPUManufacturerName { get; }

    public abstract string CPUArchitectureName { get; }

    public abstract string CPUProcessorName { get; }

    public abstract int CPUMaxClockSpeedInMhz { get; }

    public abstract int CPUNumberOfPhysicalCores { get; }

    public abstract int CPUNumberOfLogicalCores { get; }

    /// <summary>Returns the current CPU load in percent, or -1 if it is unavailable.</summary>
    public abstract Task<int> CPULoadPercentage();

    public abstract int DeviceBatteryLevelPercentage { get; }

    public abstract PowerMode DevicePowerMode { get; }

    public abstract BatteryChargingStatus DeviceBatteryChargingStatus { get; }

    public abstract int DisplayCount { get; }

    /// <summary>The combined size of all displays in pixels.</summary>
    public abstract Size VirtualScreenSize { get; }

    /// <summary>The size of the main display in pixels.</summary>
    public abstract Size MainDisplaySize { get; }

    /// <summary>The size of the main display in inches.</summary>
    public abstract Size MainDisplayPhysicalSize { get; }

    /// <summary>The position and size of the main display's cut-out. All values are 0 if there is none.</summary>
    public abstract Rect MainDisplayNotchFrame { get; }

    public abstract float MainDisplayDpi { get; }

    /// <summary>The refresh rate of the main display in hertz.</summary>
    public abstract int MainDisplayRefreshRate { get; }

    public abstract int ScreenHeight { get; }

    public abstract int ScreenWidth { get; }

    public abstract double ScreenDpi { get; }

    public abstract IReadOnlyList<PhysicalMemoryInfo> PhysicalMemoryInfos { get; }

    /// <summary>The values of all memory counters.</summary>
    public abstract MemoryUtilizationInfo MemoryUtilizationInfo { get; }

    /// <summary>Returns the values of the given memory counters. All other values are 0.</summary>
    public abstract MemoryUtilizationInfo GetMemoryUtilizationInfo(MemoryUtilizationCounters counters);

    public abstract float TemperatureInCelsius { get; }

    public abstract ThermalState ThermalState { get; }

    public abstract IReadOnlyList<DeviceStorageInfo> DeviceStorageInfos { get; }

    public abstract IReadOnlyList<DeviceControllerInfo> DeviceControllerInfos { get; }

    public abstract string AndroidId { get; }

    public abstract string AmazonAdvertisingId { get; }

    public abstract string GoogleAdvertisingId { get; }

    public abstract string GoogleAppSetId { get; }

    /// <summary>Prepares the provider. Must be called once, before any value is read.</summary>
    public virtual void Initialize()
    {
    }
}
