using System.Globalization;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;

namespace Quenza.Core.Platform;

public partial class DeviceInfoNexoAndroid
{
    public override double DeviceMemoryMB => GetJavaValue<double>("Quenza_Core_Platform_DeviceMemoryMB");

    public override double CurrentMemoryMB => GetJavaValue<double>("Quenza_Core_Platform_CurrentMemoryMB");

    public override double RemainingMemoryMB => GetJavaValue<double>("Quenza_Core_Platform_RemainingMemoryMB");

    public override string CPUManufacturerName => GetJavaValue<string>("Quenza_Core_Platform_CPUManufacturerName")!;

    public override string CPUArchitectureName => GetJavaValue<string>("Quenza_Core_Platform_CPUArchitectureName")!;

    public override string CPUProcessorName => GetJavaValue<string>("Quenza_Core_Platform_CPUProcessorName")!;

    public override int CPUMaxClockSpeedInMhz => (int)GetJavaValue<double>("Quenza_Core_Platform_CPUMaxClockSpeedInMhz");

    public override int CPUNumberOfPhysicalCores => 0;

    public override int CPUNumberOfLogicalCores => (int)GetJavaValue<double>("Quenza_Core_Platform_CPUNumberOfLogicalCores");

    public override int DeviceBatteryLevelPercentage => (int)GetJavaValue<double>("Quenza_Core_Platform_RemainingBatteryPercentage");

    public override PowerMode DevicePowerMode => (int)GetJavaValue<double>("Quenza_Core_Platform_IsPowerSaveMode") switch
    {
        -1 => PowerMode.Unknown,
        1 => PowerMode.PowerSaver,
        _ => PowerMode.Balanced,
    };

    public override BatteryChargingStatus DeviceBatteryChargingStatus => GetJavaValue<double>("Quenza_Core_Platform_ChargingMode") switch
    {
        > 0 => BatteryChargingStatus.Charging,
        0 => BatteryChargingStatus.Discharging,
        _ => BatteryChargingStatus.Unknown,
    };

    public override int DisplayCount
    {
        get
        {
            var count = (int)GetJavaValue<double>("Quenza_Core_Platform_DisplayCount");
            return count > 0 ? count : base.DisplayCount;
        }
    }

    public override Size MainDisplaySize =>
        ParseNumbers(GetJavaValue<string>("Quenza_Core_Platform_MainDisplaySize")!) is [var width, var height]
            ? new Size(width, height)
            : new Size();

    public override Rect MainDisplayNotchFrame =>
        ParseNumbers(GetJavaValue<string>("Quenza_Core_Platform_MainDisplayNotchFrame")!) is [var x, var y, var width, var height]
            ? new Rect(x, y, width, height)
            : new Rect();

    public override int ScreenHeight => (int)GetJavaValue<double>("Quenza_Core_Platform_ScreenHeight");

    public override int ScreenWidth => (int)GetJavaValue<double>("Quenza_Core_Platform_ScreenWidth");

    public override double ScreenDpi => GetJavaValue<double>("Quenza_Core_Platform_ScreenDpi");

    public override IReadOnlyList<string> AudioDevices => GetJavaValue<string>("Quenza_Core_Platform_AudioDeviceNames")!.Split(';');

    public override string AudioPrimaryInputDevice => GetJavaValue<string>("Quenza_Core_Platform_GetPrimaryAudioInputDevice")!;

    public override string AudioPrimaryOutputDevice => GetJavaValue<string>("Quenza_Core_Platform_GetPrimaryAudioOutputDevice")!;

    public override string AudioPrimaryOutputChannels => GetJavaValue<string>("Quenza_Core_Platform_GetPrimaryAudioOutputChannels")!;

    public override float TemperatureInCelsius => (float)GetJavaValue<double>("Quenza_Core_Platform_BatteryTemperatureInCelsius");

    public override ThermalState ThermalState => (int)GetJavaValue<double>("Quenza_Core_Platform_ThermalState") switch
    {
        -1 => ThermalState.Unknown,
        0 => ThermalState.AndroidNone,
        1 => ThermalState.AndroidLight,
        2 => ThermalState.AndroidModerate,
        3 => ThermalState.AndroidSevere,
        4 => ThermalState.AndroidCritical,
        5 => ThermalState.AndroidEmergency,
        6 => ThermalState.AndroidShutdown,
        _ => ThermalState.Other,
    };

    public override IReadOnlyList<DeviceStorageInfo> DeviceStorageInfos =>
        Json.Deserialize(GetJavaValue<string>("Quenza_Core_Platform_GetDeviceStorageInfos")) is IEnumerable<object?> volumes
            ? [.. volumes.Select(static volume => CreateStorageInfo((IReadOnlyDictionary<string, object?>)volume!))]
            : [];

    public override Task<int> CPULoadPercentage() => Task.FromResult(-1);

    private static DeviceStorageInfo CreateStorageInfo(IReadOnlyDictionary<string, object?> volume)
    {
        var hasExternalNumber =
            decimal.TryParse(GetText("IsExternal"), NumberStyles.Number, CultureInfo.InvariantCulture, out var externalNumber);
        return new DeviceStorageInfo(
            GetText("FreeSizeInBytes") ?? DeviceInfoConstants.UnknownValue,
            GetText("TotalSizeInBytes") ?? DeviceInfoConstants.UnknownValue,
            isExternalStorage: hasExternalNumber && externalNumber > 0);

        string? GetText(string key) => volume.GetValueOrDefault(key) is { } value ? ConvertInvariant.ToString(value) : null;
    }

    /// <summary>Parses colon-separated numbers. Returns an empty array if any number is invalid.</summary>
    private static float[] ParseNumbers(string text)
    {
        var parts = text.Split(':');
        var numbers = new float[parts.Length];
        for (var i = 0; i < parts.Length; i++)
        {
            if (!StringUtil.TryParseInvariant(parts[i], out numbers[i]))
            {
                return [];
            }
        }

        return numbers;
    }
}
