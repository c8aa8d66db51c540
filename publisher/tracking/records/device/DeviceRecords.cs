namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Logs the device's audio inputs and outputs.</summary>
public class QTrackDeviceAudio() : QTrackRecord<QTrackCount>(new("count.device_audio", "1.0.0") { Counter = "device_audio" })
{
    public string? PrimaryOutputDevice { set => Data.Kingdom = value; }

    public string? PrimaryInputDevice { set => Data.Phylum = value; }

    public string? AudioChannel { set => Data.Class = value; }

    public string? DeviceList { set => Data.Genus = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the device's processor.</summary>
public class QTrackDeviceCpuProfile() : QTrackRecord<QTrackCount>(
    new("count.device_cpu_profile", "1.0.0") { Counter = "device_cpu_profile" })
{
    public string? Brand { set => Data.Attribute = value; }

    public string? Architecture { set => Data.Kingdom = value; }

    public string? MaxClockSpeedMegaHertz { set => Data.Class = value; }

    public string? Name { set => Data.Genus = value; }

    public long? NumberLogicalProcessors { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the number, size and resolution of the device's displays.</summary>
public class QTrackDeviceDisplay() : QTrackRecord<QTrackCount>(new("count.device_display", "1.0.0") { Counter = "device_display" })
{
    public string? DisplayCount { set => Data.Attribute = value; }

    public string? PixelsPrimaryDisplay { set => Data.Kingdom = value; }

    public string? VirtualScreenDimensionsPixels { set => Data.Phylum = value; }

    public string? NotchSizePixels { set => Data.Class = value; }

    public string? ScreenSizePixels { set => Data.Family = value; }

    public string? ScreenDensityPPI { set => Data.Genus = value; }

    public long? RefreshRateHertz { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the graphics driver.</summary>
public class QTrackDeviceGpuDriver() : QTrackRecord<QTrackCount>(new("count.device_gpu_driver", "1.0.0") { Counter = "device_gpu_driver" })
{
    public string? Brand { set => Data.Attribute = value; }

    public string? DriverVersion { set => Data.Kingdom = value; }

    public string? DisplayDrivers { set => Data.Genus = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the graphics API used by the game.</summary>
public class QTrackDeviceGraphicsApi() : QTrackRecord<QTrackCount>(
    new("count.device_graphics_api", "1.0.0") { Counter = "device_graphics_api" })
{
    public string? GraphicsApiName { set => Data.Attribute = value; }

    public string? DriverVersionNumber { set => Data.Kingdom = value; }

    public string? FeatureLevel { set => Data.Genus = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the device ID.</summary>
public class QTrackDeviceId() : QTrackRecord<QTrackCount>(new("count.device_id", "1.0.0") { Counter = "device_id" })
{
    public string? DeviceId { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the device's language setting.</summary>
public class QTrackDeviceLocale() : QTrackRecord<QTrackCount>(
    new("count.device_locale", "1.0.0") { Counter = "locale", Phylum = "device_platform_lang" })
{
    public string? DeviceLang { set => Data.Kingdom = value; }
}

/// <summary>Records the device's memory size.</summary>
public class QTrackDeviceMemoryCapacityBytes() : QTrackRecord<QTrackCount>(
    new("count.device_memory_capacity_bytes", "1.0.0") { Counter = "device_memory_capacity_bytes" })
{
    public string? DeviceMemoryCapacityBytes { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}
