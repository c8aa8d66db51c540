using Quenza.Core.Util;

namespace Quenza.Core.Platform;

/// <summary>
/// Describes the device to every package of the SDK; the container holds the one provider. What is not available is answered with
/// <see cref="DeviceInfoConstants.UnknownValue"/>, a member named Unknown, 0 or -1. Records belong to the provider: nobody changes them.
/// </summary>
public abstract class DeviceInfoBase
{
    /// <summary>A writable folder for the SDK's files.</summary>
    public abstract string PersistentDataPath { get; }

    /// <summary>Whether the program may receive and show push messages.</summary>
    public abstract TriState AreRemoteNotificationsEnabled { get; }

    public abstract TriState AreNotificationsDisplayed { get; }

    /// <summary>The mobile network's operator.</summary>
    public abstract string CarrierName { get; }

    /// <summary>The kind of the current network connection, as the platform names it.</summary>
    public abstract string ConnectionType { get; }

    /// <summary>Whether the owner has left advertising tracking unlimited.</summary>
    public abstract TriState IsAdTrackingEnabled { get; }

    public abstract string LocaleCode { get; }

    public abstract string PreferredLanguage { get; }

    public abstract string TimeZone { get; }

    public abstract FormFactor FormFactor { get; }

    /// <summary>The publisher's number for this kind of client.</summary>
    public abstract ClientId ClientId { get; }

    public abstract string OperatingSystem { get; }

    public abstract Platform Platform { get; }

    public abstract string Manufacturer { get; }

    public abstract string DeviceModel { get; }

    /// <summary>Stands for this installation on this device, and stays the same.</summary>
    public abstract string DeviceUniqueIdentifier { get; }

    public abstract string UserAgent { get; }

    /// <summary>The name that the owner sees.</summary>
    public abstract string DeviceName { get; }

    public abstract double DeviceMemoryMB { get; }

    /// <summary>What the program uses now.</summary>
    public abstract double CurrentMemoryMB { get; }

    public abstract double RemainingMemoryMB { get; }

    public abstract Version? OperatingSystemVersion { get; }

    public abstract string GPUManufacturer { get; }

    public abstract GPUArchitecture GPUArchitecture { get; }

    public abstract string GPUName { get; }

    /// <summary>In megabytes.</summary>
    public abstract int GPUMemorySize { get; }

    public abstract GPUMemoryType GPUMemoryType { get; }

    public abstract string GPUDriverVersion { get; }

    public abstract string GPUDriverList { get; }

    /// <summary>One of "direct_3d", "open_gl", "metal", "vulkan", "switch", "playstation".</summary>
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

    /// <summary>The load of the processor now; -1 where that cannot be told.</summary>
    public abstract Task<int> CPULoadPercentage();

    public abstract int DeviceBatteryLevelPercentage { get; }

    public abstract PowerMode DevicePowerMode { get; }

    public abstract BatteryChargingStatus DeviceBatteryChargingStatus { get; }

    public abstract int DisplayCount { get; }

    /// <summary>All displays together, in pixels.</summary>
    public abstract Size VirtualScreenSize { get; }

    /// <summary>In pixels.</summary>
    public abstract Size MainDisplaySize { get; }

    /// <summary>In inches.</summary>
    public abstract Size MainDisplayPhysicalSize { get; }

    /// <summary>Where the display has a cut-out; all 0 where it has none.</summary>
    public abstract Rect MainDisplayNotchFrame { get; }

    public abstract float MainDisplayDpi { get; }

    /// <summary>In hertz.</summary>
    public abstract int MainDisplayRefreshRate { get; }

    public abstract int ScreenHeight { get; }

    public abstract int ScreenWidth { get; }

    public abstract double ScreenDpi { get; }

    public abstract IReadOnlyList<PhysicalMemoryInfo> PhysicalMemoryInfos { get; }

    /// <summary>The figures of all counters.</summary>
    public abstract MemoryUtilizationInfo MemoryUtilizationInfo { get; }

    /// <summary>The figures of the named counters; the others are 0.</summary>
    public abstract MemoryUtilizationInfo GetMemoryUtilizationInfo(MemoryUtilizationCounters counters);

    public abstract float TemperatureInCelsius { get; }

    public abstract ThermalState ThermalState { get; }

    public abstract IReadOnlyList<DeviceStorageInfo> DeviceStorageInfos { get; }

    public abstract IReadOnlyList<DeviceControllerInfo> DeviceControllerInfos { get; }

    public abstract string AndroidId { get; }

    public abstract string AmazonAdvertisingId { get; }

    public abstract string GoogleAdvertisingId { get; }

    public abstract string GoogleAppSetId { get; }

    /// <summary>What an implementation must do once before it is asked.</summary>
    public virtual void Initialize()
    {
    }
}
