using System.Globalization;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Creates the events logged when the game starts. They describe the game, the device and the previous start.</summary>
/// <remarks>If a value cannot be read, only the event for this value is missing.</remarks>
internal sealed class ColdLoadEventFactory(DeviceInfoBase device, string? appVersion, string? appId)
{
    private static readonly (DeviceControllerType Type, QTrackDeviceController.EControllerCategory Category)[] ControllerCategories =
    [
        (DeviceControllerType.Unknown, QTrackDeviceController.EControllerCategory.Other),
        (DeviceControllerType.Touch, QTrackDeviceController.EControllerCategory.Touch),
        (DeviceControllerType.Mouse, QTrackDeviceController.EControllerCategory.Mouse),
        (DeviceControllerType.Keyboard, QTrackDeviceController.EControllerCategory.Keyboard),
        (DeviceControllerType.GameController, QTrackDeviceController.EControllerCategory.Controller),
    ];

    public IEnumerable<QTrackEvent> Create(
        long previousLoadId, long serverLoadId, long startCount, string? action, bool analyticsTriggered)
    {
        // Each function is called separately, so that a value that cannot be read suppresses only the events of its own function.
        Func<IEnumerable<QTrackEvent>>[] eventFactories =
        [
            () => [new QTrackColdAppLoadId(analyticsTriggered) { ColdAppLoadId = previousLoadId, Action = action, IsAutoCollected = true }],
            () => [new QTrackServerLoadId { ServerLoadId = serverLoadId, IsAutoCollected = true }],
            CreatePackageVersionEvents,
            () => [new QTrackClientBuildVersion { ClientBuildVersion = appVersion, IsAutoCollected = true }],
            CreateSystemEvents,
            () => [new QTrackClientPlatform { ClientPlatform = device.Platform.ToString().ToLowerInvariant(), IsAutoCollected = true }],
            () => [new QTrackDeviceId { DeviceId = device.DeviceUniqueIdentifier, IsAutoCollected = true }],
            () => [new QTrackClientMake { ClientMake = device.Manufacturer.ToLowerInvariant(), IsAutoCollected = true }],
            () => [new QTrackClientModelVersion { ClientModelVersion = device.DeviceModel, IsAutoCollected = true }],
            () => [new QTrackClientNetworkCarrier { ClientNetworkCarrier = device.CarrierName, IsAutoCollected = true }],
            () => [new QTrackClientNetworkConnection { ClientNetworkConnection = device.ConnectionType, IsAutoCollected = true }],
            () => [new QTrackColdAppLoadCounter { ColdAppLoadCounter = startCount, IsAutoCollected = true }],
            CreateMemoryCapacityEvents,
            CreateTimeZoneEvents,
            CreateLocaleEvents,
            CreateProcessorEvents,
            CreateMemoryModuleEvents,
            CreateDisplayEvents,
            () => [new QTrackClientMemory { ClientMemory = Format(device.RemainingMemoryMB), IsAutoCollected = true }],
            CreateModelEvents,
            CreateGraphicsCardEvents,
            CreateGraphicsDriverEvents,
            CreateGraphicsApiEvents,
            CreateControllerEvents,
            CreateAudioEvents,
            CreateVolumeEvents,
            () => [new QTrackGoogleAid { GoogleAid = device.GoogleAdvertisingId, IsAutoCollected = true }],
            CreateDemographicEvents,
        ];
        return eventFactories.SelectMany(CreateSafely);
    }

    /// <summary>Creates events. If one of their values cannot be read, logs an error and returns no events.</summary>
    private static QTrackEvent[] CreateSafely(Func<IEnumerable<QTrackEvent>> create)
    {
        try
        {
            return [.. create()];
        }
        catch (Exception e)
        {
            Log<TrackAppLoadIdProvider>.Error(e, "Cannot read a value about the game or the device, so its event is not logged.");
            return [];
        }
    }

    private static string Format(double number) => number.ToString(CultureInfo.InvariantCulture);

    private static string Format(Size size) => string.Create(CultureInfo.InvariantCulture, $"{size.Width}x{size.Height}");

    private static string? NullIfUnknown(string? text) =>
        string.IsNullOrEmpty(text) || text == DeviceInfoConstants.UnknownValue ? null : text;

    private static IEnumerable<QTrackEvent> CreatePackageVersionEvents()
    {
        yield return new QTrackPackageVersion
        {
            PackageName = "track",
            PackageVersion = "2025.1.0",
            Language = "csharp",
            SdkType = QTrackPackageVersion.ESdkType.Qdk,
            IsAutoCollected = true,
        };
    }

    private IEnumerable<QTrackEvent> CreateSystemEvents()
    {
        if (device.OperatingSystemVersion is { } version)
        {
            yield return new QTrackClientOsVersion
            {
                ClientOsVersion = version.ToString().ToLowerInvariant(),
                ClientOs = device.OperatingSystem,
                IsAutoCollected = true,
            };
        }
    }

    private IEnumerable<QTrackEvent> CreateMemoryCapacityEvents()
    {
        yield return new QTrackDeviceMemoryCapacityBytes
        {
            DeviceMemoryCapacityBytes = Format(device.DeviceMemoryMB),
            IsAutoCollected = true,
        };
    }

    private IEnumerable<QTrackEvent> CreateModelEvents()
    {
        yield return new QTrackClientModel
        {
            Model = string.IsNullOrEmpty(device.DeviceModel) ? DeviceInfoConstants.UnknownValue : device.DeviceModel,
            IsAutoCollected = true,
        };
    }

    private IEnumerable<QTrackEvent> CreateTimeZoneEvents()
    {
        if (NullIfUnknown(device.TimeZone) is { } timeZone)
        {
            yield return new QTrackTimeZone { TimeZone = timeZone, IsAutoCollected = true };
        }
    }

    private IEnumerable<QTrackEvent> CreateLocaleEvents()
    {
        if (NullIfUnknown(device.PreferredLanguage) is { } language)
        {
            yield return new QTrackDeviceLocale { DeviceLang = language.Replace('-', '_'), IsAutoCollected = true };
        }
    }

    private IEnumerable<QTrackEvent> CreateProcessorEvents()
    {
        yield return new QTrackDeviceCpuProfile
        {
            Brand = device.CPUManufacturerName,
            Architecture = device.CPUArchitectureName,
            Name = device.CPUProcessorName,
            MaxClockSpeedMegaHertz = Format(device.CPUMaxClockSpeedInMhz),
            NumberLogicalProcessors = device.CPUNumberOfLogicalCores,
            IsAutoCollected = true,
        };
    }

    private IEnumerable<QTrackEvent> CreateMemoryModuleEvents() => device.PhysicalMemoryInfos
        .Index()
        .Where(static module => module.Item != null)
        .Select(static module => new QTrackDeviceRamProfile
        {
            RelativePosition = module.Index + 1,
            Brand = module.Item.RamManufacturerName,
            Name = module.Item.RamName,
            Architecture = ToArchitecture(module.Item.RamType),
            CapacityBytes = StringUtil.ToStringInvariant(module.Item.RamSize),
            Speed = StringUtil.ToStringInvariant(module.Item.RamSpeed),
            IsAutoCollected = true,
        });

    private static QTrackDeviceRamProfile.EArchitecture ToArchitecture(MemoryType memoryType)
    {
        if (memoryType == MemoryType.SynchronousDRAM)
        {
            return QTrackDeviceRamProfile.EArchitecture.Synchronous;
        }

        if (memoryType == MemoryType.CacheDRAM)
        {
            return QTrackDeviceRamProfile.EArchitecture.Cache;
        }

        // All other names are the same in both enums, except for their case. Undefined values have no name.
        var hasSameName = Enum.TryParse<QTrackDeviceRamProfile.EArchitecture>(
            Enum.GetName(memoryType), ignoreCase: true, out var architecture);
        return hasSameName ? architecture : QTrackDeviceRamProfile.EArchitecture.Unknown;
    }

    private IEnumerable<QTrackEvent> CreateDisplayEvents()
    {
        var physicalSize = device.MainDisplayPhysicalSize;
        var diagonalInInches = Math.Sqrt((physicalSize.Width * physicalSize.Width) + (physicalSize.Height * physicalSize.Height));
        yield return new QTrackDeviceDisplay
        {
            DisplayCount = Format(device.DisplayCount),
            VirtualScreenDimensionsPixels = Format(device.VirtualScreenSize),
            PixelsPrimaryDisplay = Format(device.MainDisplaySize),

            // Despite its name, this property contains the diagonal in inches.
            ScreenSizePixels = diagonalInInches.ToString("F1", CultureInfo.InvariantCulture),
            ScreenDensityPPI = Format((int)device.MainDisplayDpi),
            RefreshRateHertz = device.MainDisplayRefreshRate,
            NotchSizePixels = FormatNotch(),
            IsAutoCollected = true,
        };
    }

    private string FormatNotch()
    {
        if (device.MainDisplayNotchFrame is not { Width: > 0, Height: > 0 } notch)
        {
            return "no_notch";
        }

        return string.Create(
            CultureInfo.InvariantCulture, $"{(int)notch.X}_{(int)notch.Y}_{(int)notch.Width}_{(int)notch.Height}");
    }

    private IEnumerable<QTrackEvent> CreateGraphicsCardEvents()
    {
        yield return new QTrackDeviceGpuProfile
        {
            // The members of both enums have the same numeric values, except that NoValue (-1) is sent as Unknown (0).
            Architecture = (QTrackDeviceGpuProfile.EArchitecture)Math.Max(0, (int)device.GPUArchitecture),
            VideoMemoryType = (QTrackDeviceGpuProfile.EVideoMemoryType)Math.Max(0, (int)device.GPUMemoryType),
            Brand = device.GPUManufacturer,
            Name = device.GPUName,
            VideoRamBytes = device.GPUMemorySize,
            IsAutoCollected = true,
        };
    }

    private IEnumerable<QTrackEvent> CreateGraphicsDriverEvents()
    {
        yield return new QTrackDeviceGpuDriver
        {
            Brand = device.GPUManufacturer,
            DriverVersion = device.GPUDriverVersion,
            DisplayDrivers = device.GPUDriverList,
            IsAutoCollected = true,
        };
    }

    private IEnumerable<QTrackEvent> CreateGraphicsApiEvents()
    {
        yield return new QTrackDeviceGraphicsApi
        {
            GraphicsApiName = device.GraphicsApiName,
            DriverVersionNumber = device.GraphicsApiVersion,
            FeatureLevel = device.GraphicsApiFeatureLevel,
            IsAutoCollected = true,
        };
    }

    private IEnumerable<QTrackEvent> CreateControllerEvents()
    {
        var controllers = device.DeviceControllerInfos ?? [];
        foreach (var (type, category) in ControllerCategories)
        {
            DeviceControllerInfo[] matchingControllers = [.. controllers.Where(controller => controller.DeviceControllerType == type)];
            if (matchingControllers.Length == 0)
            {
                continue;
            }

            var apiMethods = string.Join('_', matchingControllers.Select(static controller => controller.ApiMethod).Distinct());
            yield return new QTrackDeviceController
            {
                ControllerCategory = category,
                ControllerName = string.Join('_', matchingControllers.Select(static controller => controller.DeviceControllerName)),
                ApiMethod = apiMethods.Length > 0 ? apiMethods : null,
                IsAutoCollected = true,
            };
        }
    }

    private IEnumerable<QTrackEvent> CreateAudioEvents()
    {
        if (device.AudioDevices is { Count: > 0 } devices)
        {
            yield return new QTrackDeviceAudio
            {
                DeviceList = string.Join(", ", devices),
                PrimaryInputDevice = device.AudioPrimaryInputDevice,
                PrimaryOutputDevice = device.AudioPrimaryOutputDevice,
                AudioChannel = device.AudioPrimaryOutputChannels,
                IsAutoCollected = true,
            };
        }
    }

    private IEnumerable<QTrackEvent> CreateVolumeEvents()
    {
        var volumes = device.DeviceStorageInfos ?? [];
        return volumes.Select((volume, i) => new QTrackDeviceStorageProfile
        {
            Value = i + 1,
            Attribute = Format(volumes.Count),
            InternalOrExternal = volume.IsExternalStorage
                ? QTrackDeviceStorageProfile.EInternalOrExternal.External
                : QTrackDeviceStorageProfile.EInternalOrExternal.Internal,
            TotalSizeBytes = volume.TotalSizeInBytes,
            RemainingSizeBytes = volume.RemainingSizeInBytes,
            IsAutoCollected = true,
        });
    }

    private IEnumerable<QTrackEvent> CreateDemographicEvents()
    {
        yield return new QTrackPlayerDemographics
        {
            SourceLocation = QTrackPlayerDemographics.ESourceLocation.Internal,
            SurfaceLocation = "appLoadId-metadata",
            SourceAppId = appId,
            IsAutoCollected = true,
        };
    }
}
