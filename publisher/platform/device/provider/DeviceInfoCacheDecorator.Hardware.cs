/*
 * Serves memory, graphics, audio, processor, battery, thermal and storage values of the wrapped
 * provider. Members with a field in _cache return it if it holds a value, and otherwise call
 * ReadAndCache or ReadAndCacheText. Values that can change while the program runs go through
 * ReadValue and are read anew on each access. CPULoadPercentage has its own error handling,
 * because it is asynchronous.
 */
using Quenza.Core.QLogger;

namespace Quenza.Core.Platform;

public partial class DeviceInfoCacheDecorator
{
    /// <summary>
    /// The provider's double is narrowed to float before it is stored, so whole numbers above
    /// 16,777,216 may be rounded. The field starts at -1, so a reported 0 is cached here, unlike in
    /// the CPU members, whose fields start at 0.
    /// </summary>
    public override double DeviceMemoryMB => _cache.DeviceMemoryMB is var cached and >= 0
        ? cached
        : ReadAndCache(ref _cache.DeviceMemoryMB, static device => (float)device.DeviceMemoryMB, 0, CheckNotNegative);

    public override double CurrentMemoryMB => ReadValue(static device => device.CurrentMemoryMB, 0, CheckNotNegative);

    /// <summary>
    /// There is no check for negative values, so the -1 that a provider such as DeviceInfoDefault
    /// returns for an unknown amount reaches the caller. The fallback 0 appears only after an
    /// exception.
    /// </summary>
    public override double RemainingMemoryMB => ReadValue(static device => device.RemainingMemoryMB, 0);

    /// <summary>
    /// ReadAndCacheText stores the fallback too. After an exception or an empty text, later reads
    /// return the unknown value without calling the provider again.
    /// </summary>
    public override string GPUManufacturer =>
        _cache.GPUManufacturer ?? ReadAndCacheText(ref _cache.GPUManufacturer, static device => device.GPUManufacturer);

    /// <summary>
    /// NoValue marks an empty cache field, so it is rejected as a result. Unknown reported by the
    /// provider is valid and cached, whereas Unknown used as the fallback is not stored, and the
    /// next read tries again.
    /// </summary>
    public override GPUArchitecture GPUArchitecture => _cache.GPUArchitecture is var cached and not GPUArchitecture.NoValue
        ? cached
        : ReadAndCache(
            ref _cache.GPUArchitecture,
            static device => device.GPUArchitecture,
            GPUArchitecture.Unknown,
            static value => value == GPUArchitecture.NoValue ? NoValueProblem : null);

    public override string GPUName => _cache.GPUName ?? ReadAndCacheText(ref _cache.GPUName, static device => device.GPUName);

    /// <summary>
    /// The field starts at -1, so a reported size of 0 is cached and the provider is not asked
    /// again.
    /// </summary>
    public override int GPUMemorySize => _cache.GPUMemorySize is var cached and >= 0
        ? cached
        : ReadAndCache(ref _cache.GPUMemorySize, static device => device.GPUMemorySize, 0, CheckNotNegative);

    public override GPUMemoryType GPUMemoryType => _cache.GPUMemoryType is var cached and not GPUMemoryType.NoValue
        ? cached
        : ReadAndCache(
            ref _cache.GPUMemoryType,
            static device => device.GPUMemoryType,
            GPUMemoryType.Unknown,
            static value => value == GPUMemoryType.NoValue ? NoValueProblem : null);

    public override string GPUDriverVersion =>
        _cache.GPUDriverVersion ?? ReadAndCacheText(ref _cache.GPUDriverVersion, static device => device.GPUDriverVersion);

    public override string GPUDriverList =>
        _cache.GPUDriverList ?? ReadAndCacheText(ref _cache.GPUDriverList, static device => device.GPUDriverList);

    public override string GraphicsApiName =>
        _cache.GraphicsApiName ?? ReadAndCacheText(ref _cache.GraphicsApiName, static device => device.GraphicsApiName);

    public override string GraphicsApiVersion =>
        _cache.GraphicsApiVersion ?? ReadAndCacheText(ref _cache.GraphicsApiVersion, static device => device.GraphicsApiVersion);

    public override string GraphicsApiFeatureLevel =>
        _cache.GraphicsApiFeatureLevel
        ?? ReadAndCacheText(ref _cache.GraphicsApiFeatureLevel, static device => device.GraphicsApiFeatureLevel);

    /// <summary>
    /// Null is logged as Info instead of Error and gives an empty list. The spread copies the
    /// elements, so callers do not share the provider's list.
    /// </summary>
    public override IReadOnlyList<string> AudioDevices =>
        [.. ReadValue(static device => device.AudioDevices, [], CheckNotNull, LogLevel.Info)];

    public override string AudioPrimaryInputDevice => ReadValue(static device => device.AudioPrimaryInputDevice, Unknown, CheckNotNull);

    public override string AudioPrimaryOutputDevice => ReadValue(static device => device.AudioPrimaryOutputDevice, Unknown, CheckNotNull);

    public override string AudioPrimaryOutputChannels =>
        ReadValue(static device => device.AudioPrimaryOutputChannels, Unknown, CheckNotNull);

    public override string CPUManufacturerName =>
        _cache.CPUManufacturerName ?? ReadAndCacheText(ref _cache.CPUManufacturerName, static device => device.CPUManufacturerName);

    public override string CPUArchitectureName =>
        _cache.CPUArchitectureName ?? ReadAndCacheText(ref _cache.CPUArchitectureName, static device => device.CPUArchitectureName);

    public override string CPUProcessorName =>
        _cache.CPUProcessorName ?? ReadAndCacheText(ref _cache.CPUProcessorName, static device => device.CPUProcessorName);

    /// <summary>
    /// A reported 0 is returned but does not count as cached, so a provider that does not know the
    /// clock speed is asked on each read. The two core counts below work the same way.
    /// </summary>
    public override int CPUMaxClockSpeedInMhz => _cache.CPUMaxClockSpeedInMhz is var cached and > 0
        ? cached
        : ReadAndCache(ref _cache.CPUMaxClockSpeedInMhz, static device => device.CPUMaxClockSpeedInMhz, 0, CheckNotNegative);

    public override int CPUNumberOfPhysicalCores => _cache.CPUNumberOfPhysicalCores is var cached and > 0
        ? cached
        : ReadAndCache(ref _cache.CPUNumberOfPhysicalCores, static device => device.CPUNumberOfPhysicalCores, 0, CheckNotNegative);

    public override int CPUNumberOfLogicalCores => _cache.CPUNumberOfLogicalCores is var cached and > 0
        ? cached
        : ReadAndCache(ref _cache.CPUNumberOfLogicalCores, static device => device.CPUNumberOfLogicalCores, 0, CheckNotNegative);

    /// <summary>
    /// The fallback is 0, so callers cannot tell an empty battery from a failed read.
    /// </summary>
    public override int DeviceBatteryLevelPercentage =>
        ReadValue(static device => device.DeviceBatteryLevelPercentage, 0, CheckNotNegative);

    public override PowerMode DevicePowerMode =>
        ReadValue(
            static device => device.DevicePowerMode,
            PowerMode.Unknown,
            static value => value == PowerMode.NoValue ? NoValueProblem : null);

    public override BatteryChargingStatus DeviceBatteryChargingStatus => ReadValue(
        static device => device.DeviceBatteryChargingStatus,
        BatteryChargingStatus.Unknown,
        static value => value == BatteryChargingStatus.NoValue ? NoValueProblem : null);

    public override IReadOnlyList<PhysicalMemoryInfo> PhysicalMemoryInfos
    {
        get
        {
            // A cache hit is logged here, unlike in the other cached members.
            if (_cache.PhysicalMemoryInfos is { } cached)
            {
                Log<DeviceInfoCacheDecorator>.Trace("{0}.PhysicalMemoryInfos returned {1}.", _providerName, cached);
                return cached;
            }

            // An exception stores the empty list, so the provider is not called again. A null
            // result is only logged, and the next read tries again. An empty list from the
            // provider is valid and cached, because the field is tested for null and not for its
            // content.
            return ReadAndCache(
                ref _cache.PhysicalMemoryInfos,
                static device => device.PhysicalMemoryInfos,
                fallback: [],
                CheckNotNull,
                FallbackCaching.AfterFailure);
        }
    }

    /// <summary>
    /// Goes through the method below, so the provider's own MemoryUtilizationInfo property is not
    /// read, and the log shows the method's name.
    /// </summary>
    public override MemoryUtilizationInfo MemoryUtilizationInfo => GetMemoryUtilizationInfo(MemoryUtilizationCounters.All);

    /// <summary>The battery temperature.</summary>
    public override float TemperatureInCelsius =>
        ReadValue(static device => device.TemperatureInCelsius, 0, static value => value == MissingTemperature ? NoValueProblem : null);

    public override ThermalState ThermalState =>
        ReadValue(
            static device => device.ThermalState,
            ThermalState.Unknown,
            static value => value == ThermalState.NoValue ? NoValueProblem : null);

    public override IReadOnlyList<DeviceStorageInfo> DeviceStorageInfos =>
        [.. ReadValue(static device => device.DeviceStorageInfos, [], CheckNotNull)];

    public override IReadOnlyList<DeviceControllerInfo> DeviceControllerInfos =>
        ReadValue(static device => device.DeviceControllerInfos, [], CheckNotNull);

    /// <summary>
    /// ReadValue cannot be used, because its try block would end before the provider's task
    /// completes. Awaiting inside this try block catches both an exception from the call and a
    /// failed task. The result -1 means that the load is unknown.
    /// </summary>
    public override async Task<int> CPULoadPercentage()
    {
        try
        {
            var load = await BaseInstance.CPULoadPercentage().ConfigureAwait(false);
            Log<DeviceInfoCacheDecorator>.Trace("{0}.CPULoadPercentage returned {1}.", _providerName, load);
            return load;
        }
        catch (Exception e)
        {
            Log<DeviceInfoCacheDecorator>.Error(e, "{0}.CPULoadPercentage failed.", _providerName);
            return -1;
        }
    }

    /// <summary>
    /// The result depends on the requested counters and on the moment, so it is not cached. The
    /// lambda captures counters and therefore cannot be static.
    /// </summary>
    public override MemoryUtilizationInfo GetMemoryUtilizationInfo(MemoryUtilizationCounters counters) =>
        ReadValue(device => device.GetMemoryUtilizationInfo(counters), new MemoryUtilizationInfo(), CheckNotNull);
}
