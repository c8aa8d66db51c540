using System.Globalization;
using System.Runtime.InteropServices;
using Nexo;

namespace Outside.Phone;

/// <summary>
/// The publisher's plug-in that describes the phone: its profile, with the language, time zone, memory, processor and disk of this machine.
/// </summary>
internal sealed class DeviceInfoClass : JavaClass
{
    private const string Prefix = "Quenza_Core_Platform_";
    private const double Megabyte = 1 << 20;

    private static PhoneSettings Phone => PlatformServices.Phone;

    private static string Bool(bool value) => value ? "True" : "False";

    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        if (!arguments.IsEmpty || !method.StartsWith(Prefix, StringComparison.Ordinal))
        {
            return base.Invoke(method, arguments);
        }

        return method.AsSpan(Prefix.Length) switch
        {
            "DeviceModel" => Phone.Profile.Model,
            "Manufacturer" => Phone.Profile.Manufacturer,
            "OperatingSystem" => "Android OS 13",
            "LocaleCode" => Phone.Locales[0],
            "TimeZone" => TimeZone(),
            var fact => Answer(fact) ?? base.Invoke(method, arguments),
        };
    }

    /// <summary>The facts that come in a result object; a fact that this machine refuses comes with the reason.</summary>
    private static JavaObject? Answer(ReadOnlySpan<char> fact)
    {
        try
        {
            return Texts(fact) is { } text ? new DeviceInfoResult(text)
                : Numbers(fact) is { } number ? new DeviceInfoResult(number)
                : Flags(fact) is { } flag ? new DeviceInfoResult(flag)
                : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return new DeviceInfoResult(e);
        }
    }

    private static bool? Flags(ReadOnlySpan<char> fact) => fact switch
    {
        "AreRemoteNotificationsEnabled" => Permissions.IsGranted(Permissions.PostNotifications),
        "IsAmazonAdTrackingEnabled" => !PlatformServices.AdvertisingId.IsTrackingLimited,
        "IsTablet" => Phone.Profile.IsTablet,
        _ => null,
    };

    private static string? Texts(ReadOnlySpan<char> fact) => fact switch
    {
        "AreNotificationsDisplayed" => Bool(Permissions.IsGranted(Permissions.PostNotifications)),
        "CarrierName" => "",
        "ConnectionType" => Reachability.Current switch
        {
            NetworkKind.None => "NONE",
            NetworkKind.CarrierData => "MOBILE",
            _ => "WIFI",
        },
        "AndroidId" => Phone.AndroidId,
        "AmazonAdvertisingId" => PlatformServices.AdvertisingId.Value,
        "CPUManufacturerName" => Device.Processor.Name.Split(' ')[0],
        "CPUArchitectureName" => RuntimeInformation.ProcessArchitecture.ToString(),
        "CPUProcessorName" => Device.Processor.Name,
        "MainDisplaySize" => $"{Phone.Profile.Width}:{Phone.Profile.Height}",
        "MainDisplayNotchFrame" => "0:0:0:0",
        "AudioDeviceNames" or "GetPrimaryAudioOutputDevice" => "Speaker",
        "GetPrimaryAudioInputDevice" => "",
        "GetPrimaryAudioOutputChannels" => "2",
        "GetDeviceStorageInfos" => Storage(),
        _ => null,
    };

    private static double? Numbers(ReadOnlySpan<char> fact) => fact switch
    {
        "DeviceMemoryMB" => Device.MemoryMegabytes,
        "CurrentMemoryMB" => Environment.WorkingSet / Megabyte,
        "RemainingMemoryMB" => RemainingMemory(),
        "CPUMaxClockSpeedInMhz" => Device.Processor.Megahertz,
        "CPUNumberOfLogicalCores" => Device.Processor.Count,
        "RemainingBatteryPercentage" => Device.Battery.Level is >= 0 and var level ? level * 100 : 100,
        "IsPowerSaveMode" => 0,
        "ChargingMode" => Device.Battery.Status is BatteryStatus.Discharging ? 0 : 1,
        "BatteryTemperatureInCelsius" => 25,
        "ThermalState" => 0,
        "DisplayCount" => 1,
        "ScreenWidth" => Phone.Profile.Width,
        "ScreenHeight" => Phone.Profile.Height,
        "ScreenDpi" => Phone.Profile.Density,
        _ => null,
    };

    /// <summary>By the name that phones use, which Windows does not.</summary>
    private static string TimeZone()
    {
        var zone = Clock.Source.LocalTimeZone.Id;
        return TimeZoneInfo.TryConvertWindowsIdToIanaId(zone, out var common) ? common : zone;
    }

    /// <summary>As of the last time that memory was tidied up.</summary>
    private static double RemainingMemory()
    {
        var memory = GC.GetGCMemoryInfo();
        return (memory.TotalAvailableMemoryBytes - memory.MemoryLoadBytes) / Megabyte;
    }

    /// <summary>The disk on which the program keeps its files.</summary>
    private static string Storage()
    {
        var folder = Application.DataFolder;
        var disk = new DriveInfo(OperatingSystem.IsWindows() ? Path.GetPathRoot(folder)! : folder);
        return string.Create(
            CultureInfo.InvariantCulture,
            $$"""[{"TotalSizeInBytes":{{disk.TotalSize}},"FreeSizeInBytes":{{disk.AvailableFreeSpace}},"IsExternal":0}]""");
    }
}

/// <summary>One fact, or why there is none.</summary>
internal sealed class DeviceInfoResult : JavaObject
{
    private readonly string _exception = "";
    private readonly string _text = "";
    private readonly double _number;
    private readonly bool _flag;

    public DeviceInfoResult(string text) => _text = text;

    public DeviceInfoResult(double number) => _number = number;

    public DeviceInfoResult(bool flag) => _flag = flag;

    public DeviceInfoResult(Exception exception) => _exception = exception.Message;

    public override JavaValue Read(string field) => field switch
    {
        "exceptionString" => _exception,
        "boolResult" => _flag,
        "doubleResult" => _number,
        "stringResult" => _text,
        _ => base.Read(field),
    };
}
