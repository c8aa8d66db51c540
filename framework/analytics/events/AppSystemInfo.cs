/*
 * Supplies the device model and operating system through a replaceable static provider, whose
 * default reads both from the platform at each access.
 */
using Nexo;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Analytics.Events;

/// <summary>The device information that events contain.</summary>
public interface ISystemInfo
{
    string DeviceModel { get; }

    string OperatingSystem { get; }
}

public static class AppSystemInfo
{
    /// <summary>
    /// A reset discards any provider that was assigned to Current.
    /// </summary>
    static AppSystemInfo() => StaticState.OnReset(static () => Current = new NexoSystemInfo());

    public static ISystemInfo Current { get; set; } = new NexoSystemInfo();
}

public sealed class NexoSystemInfo : ISystemInfo
{
    public string DeviceModel => DeviceInfo.Model;

    public string OperatingSystem => Device.OperatingSystemDescription;
}
