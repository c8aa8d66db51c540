using System.Globalization;
using Nexo;
using Outside;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Platform;

/// <summary>Base class of providers that obtain device information through the engine.</summary>
/// <remarks>The model, screen size and density are those of the simulated phone, not of the program's window.</remarks>
public abstract class DeviceInfoNexoCommon : DeviceInfoBase
{
    private const string DeviceIdKey = "Quenza_Core_NexoUtil_DeviceInfo_DeviceUniqueIdentifierKey";

    public override string PersistentDataPath => Application.DataFolder;

    /// <summary>A random ID that is created once and stored. If it cannot be stored, it is valid only until the program ends.</summary>
    public override string DeviceUniqueIdentifier
    {
        get
        {
            if (Preferences.Has(DeviceIdKey))
            {
                return Preferences.GetText(DeviceIdKey);
            }

            var id = Guid.NewGuid().ToString("D");
            Preferences.SetText(DeviceIdKey, id);
            if (!Preferences.SaveSoon())
            {
                Log<DeviceInfoNexoCommonLog>.Error(
                    "msg=\"Caught exception\" class=\"DeviceInfoNexoCommon\" key=\"{0}\" value=\"{1}\"", DeviceIdKey, SecretMask.Mask);
            }

            return id;
        }
    }

    public override string UserAgent => string.Create(
        CultureInfo.InvariantCulture,
        $"{Application.ProductName}/{Application.Version} @{Device.OperatingSystemFamily}; U; "
        + $"{Device.OperatingSystemDescription}; {PlatformServices.Phone.Profile.Model}_");

    public override double RemainingMemoryMB => 0;

    public override int DeviceBatteryLevelPercentage => (int)(Device.Battery.Level * 100);

    public override PowerMode DevicePowerMode => PowerMode.Unknown;

    public override BatteryChargingStatus DeviceBatteryChargingStatus => Device.Battery.Status switch
    {
        BatteryStatus.Charging or BatteryStatus.Full => BatteryChargingStatus.Charging,
        BatteryStatus.Discharging or BatteryStatus.NotCharging => BatteryChargingStatus.Discharging,
        _ => BatteryChargingStatus.Unknown,
    };

    public override string GPUManufacturer => Device.Graphics.Vendor;

    public override GPUArchitecture GPUArchitecture => GPUArchitecture.Unknown;

    public override string GPUName => Device.Graphics.Name;

    public override int GPUMemorySize => Device.Graphics.Megabytes;

    public override GPUMemoryType GPUMemoryType => GPUMemoryType.Unknown;

    public override string GPUDriverVersion => DeviceInfoConstants.UnknownValue;

    public override string GPUDriverList => DeviceInfoConstants.UnknownValue;

    public override string GraphicsApiName => Device.Graphics.Api switch
    {
        GraphicsApi.Direct3D => "direct_3d",
        GraphicsApi.OpenGL => "open_gl",
        GraphicsApi.Metal => "metal",
        GraphicsApi.Vulkan => "vulkan",
        _ => DeviceInfoConstants.UnknownValue,
    };

    /// <summary>The version of the graphics API, which is the first number in the graphics driver's description.</summary>
    public override string GraphicsApiVersion
    {
        get
        {
            var words = Device.Graphics.VersionText.Split(' ');
            var version = words.FirstOrDefault(static word => StringUtil.TryParseInvariant(word, out double _));
            return version ?? DeviceInfoConstants.UnknownValue;
        }
    }

    /// <summary>The feature level of the graphics API, which is the text in square brackets in the graphics driver's description.</summary>
    public override string GraphicsApiFeatureLevel
    {
        get
        {
            var versionText = Device.Graphics.VersionText;
            var start = versionText.IndexOf('[', StringComparison.Ordinal) + 1;
            var end = versionText.IndexOf(']', start);
            return start > 0 && end >= 0 ? versionText[start..end] : DeviceInfoConstants.UnknownValue;
        }
    }

    public override IReadOnlyList<string> AudioDevices => [];

    public override string AudioPrimaryInputDevice => DeviceInfoConstants.UnknownValue;

    public override string AudioPrimaryOutputDevice => DeviceInfoConstants.UnknownValue;

    public override string AudioPrimaryOutputChannels => DeviceInfoConstants.UnknownValue;

    public override IReadOnlyList<PhysicalMemoryInfo> PhysicalMemoryInfos => [];

    public override MemoryUtilizationInfo MemoryUtilizationInfo => GetMemoryUtilizationInfo(MemoryUtilizationCounters.All);

    public override int DisplayCount => Device.Displays.Count;

    public override Size VirtualScreenSize => MainDisplaySize;

    public override Size MainDisplaySize => new(PlatformServices.Phone.Profile.Width, PlatformServices.Phone.Profile.Height);

    public override Size MainDisplayPhysicalSize
    {
        get
        {
            var dpi = MainDisplayDpi;
            if (dpi == 0)
            {
                return new Size();
            }

            var sizeInPixels = MainDisplaySize;
            var widthInInches = sizeInPixels.Width / dpi;
            var heightInInches = sizeInPixels.Height / dpi;
            return new Size(widthInInches, heightInInches);
        }
    }

    public override Rect MainDisplayNotchFrame => new();

    public override float MainDisplayDpi => PlatformServices.Phone.Profile.Density;

    public override int MainDisplayRefreshRate => (int)Device.Displays.RefreshRate;

    public override float TemperatureInCelsius => 0;

    public override ThermalState ThermalState => ThermalState.Unknown;

    public override IReadOnlyList<DeviceStorageInfo> DeviceStorageInfos => [];

    public override IReadOnlyList<DeviceControllerInfo> DeviceControllerInfos
    {
        get
        {
            var inputDevices = Device.Controllers;
            var controllers = new List<DeviceControllerInfo>();
            if (inputDevices.HasMouse)
            {
                AddController(DeviceControllerType.Mouse, DeviceInfoConstants.UnknownValue);
            }

            if (inputDevices.HasTouch)
            {
                AddController(DeviceControllerType.Touch, DeviceInfoConstants.UnknownValue);
            }

            foreach (var joystickName in inputDevices.Joysticks)
            {
                AddController(DeviceControllerType.GameController, joystickName);
            }

            return controllers;

            void AddController(DeviceControllerType type, string name) =>
                controllers.Add(new DeviceControllerInfo(type, name, DeviceInfoApiMethod.NexoLegacyInputManager));
        }
    }

    public override MemoryUtilizationInfo GetMemoryUtilizationInfo(MemoryUtilizationCounters counters)
    {
        var recorder = new MemoryUtilizationRecorder();
        recorder.PerformanceMemoryUtilizationInit(counters);
        var info = recorder.GetPerformanceMemoryUtilization();
        recorder.PerformanceMemoryUtilizationDispose();
        return info;
    }
}

/// <summary>The log category of <see cref="DeviceInfoNexoCommon"/>.</summary>
public class DeviceInfoNexoCommonLog;
