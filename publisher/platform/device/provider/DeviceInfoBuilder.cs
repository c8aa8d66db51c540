using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Platform;

/// <summary>Makes the one provider of device information.</summary>
public class DeviceInfoBuilder
{
    private const string PlatformTypeName = "Quenza.Core.Platform.DeviceInfoNexoAndroid";

    /// <summary>The named implementation, or the one that knows hardly anything.</summary>
    public static DeviceInfoBase ReflectPlatformDeviceInfo(string qualifiedTypeName)
    {
        if (ReflectionHelper.TryResolve<DeviceInfoBase>(qualifiedTypeName, out var platform))
        {
            return platform;
        }

        Log<DeviceInfoBuilder>.Warn("Attempt to reflect " + qualifiedTypeName + " failed.  Returning DeviceInfoDefault.");
        return new DeviceInfoDefault();
    }

    /// <summary>The platform's implementation, ready to be asked.</summary>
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

    /// <summary>A provider that never fails and remembers what does not change.</summary>
    public DeviceInfoBase BuildCaching(DeviceInfoBase? baseInstance = null) =>
        new DeviceInfoCacheDecorator(baseInstance ?? Build(), prePopulateCache: true);
}
