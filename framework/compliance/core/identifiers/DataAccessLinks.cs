using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Provides the device's identifiers as strings. Missing identifiers are null or empty.</summary>
public sealed class DataAccessLinks
{
    public const string DeviceIdKey = "device-id";
    public const string PlatformAdvertisingIdKey = "platform-advertising-id";
    public const string PlatformVendorIdKey = "platform-vendor-id";

    private const string EmptyId = "00000000-0000-0000-0000-000000000000";

    /// <summary>The value that is sent if the device has no ID.</summary>
    public string DefaultDeviceId { get; } = EmptyId;

    public string DefaultPlatformAdvertisingId { get; } = EmptyId;

    public string DefaultPlatformVendorId { get; } = EmptyId;

    public string? DeviceId => Read(DeviceIdKey);

    /// <summary>The ID by which advertisers recognise the device. Empty if the player limits ad tracking.</summary>
    public string? PlatformAdvertisingId => Read(PlatformAdvertisingIdKey);

    /// <summary>The ID that all apps of the same vendor share on this device.</summary>
    public string? PlatformVendorId => Read(PlatformVendorIdKey);

    private static string? Read(string key) => ServiceLocator.Instance.GetService<IKRVNPersonalDataAccessService>().GetData(key) as string;
}
