using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Platform;

/// <summary>Creates objects that provide information about the device.</summary>
public class DeviceInfoBuilder
{
    private const string PlatformTypeName = "Quenza.Core.Platform.DeviceInfoNexoAndroid";

    /// <summary>Creates a device information provider of the given type, or a <see cref="DeviceInfoDefault"/> if that fails.</summary>
    public static DeviceInfoBase ReflectPlatformDeviceInfo(string qualifiedTypeName)
    {
        if (ReflectionHelper.TryResolve<DeviceInfoBase>(qualifiedTypeName, out var provider))
        {
            return provider;
        }

        Log<DeviceInfoBuilder>.Warn("Attempt to reflect " + qualifiedTypeName + " failed.  Returning DeviceInfoDefault.");
        return new DeviceInfoDefault();
    }

    /// <summary>Creates and initialises the device information provider for the current platform.</summary>
    public DeviceInfoBase Build()
    {
        var deviceInfo = ReflectPlatformDeviceInfo(PlatformTypeName);
        try
        {
            deviceInfo.Initialize();
        }
        catch (Exception e)
        {
            Log<DeviceInfoBuilder>.Error(e, "DeviceInfoBuilder.Initialize error");
        }

        return deviceInfo;
    }

    /// <summary>Creates a device information provider that never throws exceptions and that caches constant values.</summary>
    public DeviceInfoBase BuildCaching(DeviceInfoBase? baseInstance = null) =>
        new DeviceInfoCacheDecorator(baseInstance ?? Build(), prePopulateCache: true);
}
