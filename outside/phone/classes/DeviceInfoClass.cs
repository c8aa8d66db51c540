using System.Globalization;
using System.Runtime.InteropServices;
using Nexo;

namespace Outside.Phone;

/// <summary>The Java class of the publisher's plug-in that describes the device.</summary>
/// <remarks>Combines the simulated profile with data about this computer, such as language, memory and processor.</remarks>
internal sealed class DeviceInfoClass : JavaClass
{
    private const string Prefix = "Quenza_Core_Platform_";
    private const double Megabyte = 1 << 20;

    private static SimulatedPhone Phone => PlatformServices.Phone;

    private static string FormatBoolean(bool value) => value ? "True" : "False";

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
            "TimeZone" => GetTimeZone(),
            var propertyName => CreateResult(propertyName) ?? base.Invoke(method, arguments),
        };
    }

    /// <summary>
    /// Returns an object with the value of a device property, or null if the name is unknown. If the value cannot be read, the object
    /// contains the error instead.
    /// </summary>
    private static JavaObject? CreateResult(ReadOnlySpan<char> name)
    {
        try
        {
            if (GetText(name) is { } text)
            {
                return new DeviceInfoResult(text);
            }

            if (GetNumber(name) is { } number)
            {
                return new DeviceInfoResult(number);
            }

            return GetFlag(name) is { } flag ? new DeviceInfoResult(flag) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return new DeviceInfoResult(e);
        }
    }

    private static bool? GetFlag(ReadOnlySpan<char> name) => name switch
    {
        "AreRemoteNotificationsEnabled" => Permissions.IsGranted(Permissions.PostNotifications),
        "IsAmazonAdTrackingEnabled" => !PlatformServices.AdvertisingId.IsTrackingLimited,
        "IsTablet" => Phone.Profile.IsTablet,
        _ => null,
    };

    private static string? GetText(ReadOnlySpan<char> name) => name switch
    {
        "AreNotificationsDisplayed" => FormatBoolean(Permissions.IsGranted(Permissions.PostNotifications)),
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
        "GetDeviceStorageInfos" => DescribeStorage(),
        _ => null,
    };

    private static double? GetNumber(ReadOnlySpan<char> name) => name switch
    {
        "DeviceMemoryMB" => Device.MemoryMegabytes,
        "CurrentMemoryMB" => Environment.WorkingSet / Megabyte,
        "RemainingMemoryMB" => GetFreeMegabytes(),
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

    /// <summary>Returns the time zone under its IANA name, which phones use. Windows has other names.</summary>
    private static string GetTimeZone()
    {
        var id = Clock.Source.LocalTimeZone.Id;
        return TimeZoneInfo.TryConvertWindowsIdToIanaId(id, out var ianaId) ? ianaId : id;
    }

    /// <summary>Returns the free memory in megabytes, measured at the last garbage collection.</summary>
    private static double GetFreeMegabytes()
    {
        var memory = GC.GetGCMemoryInfo();
        return (memory.TotalAvailableMemoryBytes - memory.MemoryLoadBytes) / Megabyte;
    }

    /// <summary>Describes the disk that contains the data folder, in JSON.</summary>
    private static string DescribeStorage()
    {
        var folder = Application.DataFolder;
        var disk = new DriveInfo(OperatingSystem.IsWindows() ? Path.GetPathRoot(folder)! : folder);
        return string.Create(
            CultureInfo.InvariantCulture,
            $$"""[{"TotalSizeInBytes":{{disk.TotalSize}},"FreeSizeInBytes":{{disk.AvailableFreeSpace}},"IsExternal":0}]""");
    }
}

/// <summary>A Java object that contains the value of a device property, or an error message if the value is not available.</summary>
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

    public override JavaValue ReadField(string field) => field switch
    {
        "exceptionString" => _exception,
        "boolResult" => _flag,
        "doubleResult" => _number,
        "stringResult" => _text,
        _ => base.ReadField(field),
    };
}
