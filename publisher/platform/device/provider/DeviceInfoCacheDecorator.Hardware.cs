using Quenza.Core.QLogger;

namespace Quenza.Core.Platform;

public partial class DeviceInfoCacheDecorator
{
    public override double DeviceMemoryMB => _cache.DeviceMemoryMB is var known and >= 0
        ? known
        : Keep(ref _cache.DeviceMemoryMB, static device => (float)device.DeviceMemoryMB, 0, Negative);

    public override double CurrentMemoryMB => Ask(static device => device.CurrentMemoryMB, 0, Negative);

    public override double RemainingMemoryMB => Ask(static device => device.RemainingMemoryMB, 0);

    public override string GPUManufacturer =>
        _cache.GPUManufacturer ?? KeepText(ref _cache.GPUManufacturer, static device => device.GPUManufacturer);

    public override GPUArchitecture GPUArchitecture => _cache.GPUArchitecture is var known and not GPUArchitecture.NoValue
        ? known
        : Keep(
            ref _cache.GPUArchitecture,
            static device => device.GPUArchitecture,
            GPUArchitecture.Unknown,
            static value => value == GPUArchitecture.NoValue ? NoValue : null);

    public override string GPUName => _cache.GPUName ?? KeepText(ref _cache.GPUName, static device => device.GPUName);

    public override int GPUMemorySize => _cache.GPUMemorySize is var known and >= 0
        ? known
        : Keep(ref _cache.GPUMemorySize, static device => device.GPUMemorySize, 0, Negative);

    public override GPUMemoryType GPUMemoryType => _cache.GPUMemoryType is var known and not GPUMemoryType.NoValue
        ? known
        : Keep(
            ref _cache.GPUMemoryType,
            static device => device.GPUMemoryType,
            GPUMemoryType.Unknown,
            static value => value == GPUMemoryType.NoValue ? NoValue : null);

    public override string GPUDriverVersion =>
        _cache.GPUDriverVersion ?? KeepText(ref _cache.GPUDriverVersion, static device => device.GPUDriverVersion);

    public override string GPUDriverList =>
        _cache.GPUDriverList ?? KeepText(ref _cache.GPUDriverList, static device => device.GPUDriverList);

    public override string GraphicsApiName =>
        _cache.GraphicsApiName ?? KeepText(ref _cache.GraphicsApiName, static device => device.GraphicsApiName);

    public override string GraphicsApiVersion =>
        _cache.GraphicsApiVersion ?? KeepText(ref _cache.GraphicsApiVersion, static device => device.GraphicsApiVersion);

    public override string GraphicsApiFeatureLevel =>
        _cache.GraphicsApiFeatureLevel ?? KeepText(ref _cache.GraphicsApiFeatureLevel, static device => device.GraphicsApiFeatureLevel);

    public override IReadOnlyList<string> AudioDevices => [.. Ask(static device => device.AudioDevices, [], Absent, LogLevel.Info)];

    public override string AudioPrimaryInputDevice => Ask(static device => device.AudioPrimaryInputDevice, Unknown, Absent);

    public override string AudioPrimaryOutputDevice => Ask(static device => device.AudioPrimaryOutputDevice, Unknown, Absent);

    public override string AudioPrimaryOutputChannels => Ask(static device => device.AudioPrimaryOutputChannels, Unknown, Absent);

    public override string CPUManufacturerName =>
        _cache.CPUManufacturerName ?? KeepText(ref _cache.CPUManufacturerName, static device => device.CPUManufacturerName);

    public override string CPUArchitectureName =>
        _cache.CPUArchitectureName ?? KeepText(ref _cache.CPUArchitectureName, static device => device.CPUArchitectureName);

    public override string CPUProcessorName =>
        _cache.CPUProcessorName ?? KeepText(ref _cache.CPUProcessorName, static device => device.CPUProcessorName);

    public override int CPUMaxClockSpeedInMhz => _cache.CPUMaxClockSpeedInMhz is var known and > 0
        ? known
        : Keep(ref _cache.CPUMaxClockSpeedInMhz, static device => device.CPUMaxClockSpeedInMhz, 0, Negative);

    public override int CPUNumberOfPhysicalCores => _cache.CPUNumberOfPhysicalCores is var known and > 0
        ? known
        : Keep(ref _cache.CPUNumberOfPhysicalCores, static device => device.CPUNumberOfPhysicalCores, 0, Negative);

    public override int CPUNumberOfLogicalCores => _cache.CPUNumberOfLogicalCores is var known and > 0
        ? known
        : Keep(ref _cache.CPUNumberOfLogicalCores, static device => device.CPUNumberOfLogicalCores, 0, Negative);

    public override int DeviceBatteryLevelPercentage => Ask(static device => device.DeviceBatteryLevelPercentage, 0, Negative);

    public override PowerMode DevicePowerMode =>
        Ask(static device => device.DevicePowerMode, PowerMode.Unknown, static value => value == PowerMode.NoValue ? NoValue : null);

    public override BatteryChargingStatus DeviceBatteryChargingStatus => Ask(
        static device => device.DeviceBatteryChargingStatus,
        BatteryChargingStatus.Unknown,
        static value => value == BatteryChargingStatus.NoValue ? NoValue : null);

    public override IReadOnlyList<PhysicalMemoryInfo> PhysicalMemoryInfos
    {
        get
        {
            if (_cache.PhysicalMemoryInfos is { } known)
            {
                Log<DeviceInfoCacheDecorator>.Trace("{0}.PhysicalMemoryInfos returned {1}.", _name, known);
                return known;
            }

            return Keep(ref _cache.PhysicalMemoryInfos, static device => device.PhysicalMemoryInfos, [], Absent, Final.AfterFailure);
        }
    }

    public override MemoryUtilizationInfo MemoryUtilizationInfo => GetMemoryUtilizationInfo(MemoryUtilizationCounters.All);

    /// <summary>The temperature of the battery.</summary>
    public override float TemperatureInCelsius =>
        Ask(static device => device.TemperatureInCelsius, 0, static value => value == NoTemperature ? NoValue : null);

    public override ThermalState ThermalState =>
        Ask(static device => device.ThermalState, ThermalState.Unknown, static value => value == ThermalState.NoValue ? NoValue : null);

    public override IReadOnlyList<DeviceStorageInfo> DeviceStorageInfos => [.. Ask(static device => device.DeviceStorageInfos, [], Absent)];

    public override IReadOnlyList<DeviceControllerInfo> DeviceControllerInfos =>
        Ask(static device => device.DeviceControllerInfos, [], Absent);

    public override async Task<int> CPULoadPercentage()
    {
        try
        {
            var load = await BaseInstance.CPULoadPercentage().ConfigureAwait(false);
            Log<DeviceInfoCacheDecorator>.Trace("{0}.CPULoadPercentage returned {1}.", _name, load);
            return load;
        }
        catch (Exception e)
        {
            Log<DeviceInfoCacheDecorator>.Error(e, "{0}.CPULoadPercentage failed.", _name);
            return -1;
        }
    }

    public override MemoryUtilizationInfo GetMemoryUtilizationInfo(MemoryUtilizationCounters counters) =>
        Ask(device => device.GetMemoryUtilizationInfo(counters), new MemoryUtilizationInfo(), Absent);
}
