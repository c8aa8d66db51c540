using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The identifiers of the device as texts; none where there is none.</summary>
public sealed class DataAccessLinks
{
    public const string DeviceIdKey = "device-id";
    public const string PlatformAdvertisingIdKey = "platform-advertising-id";
    public const string PlatformVendorIdKey = "platform-vendor-id";

    private const string Nobody = "00000000-0000-0000-0000-000000000000";

    /// <summary>What is sent in place of a missing identifier.</summary>
    public string DefaultDeviceId { get; } = Nobody;

    public string DefaultPlatformAdvertisingId { get; } = Nobody;

    public string DefaultPlatformVendorId { get; } = Nobody;

    public string? DeviceId => Read(DeviceIdKey);

    /// <summary>Empty when the owner of the device limits its use.</summary>
    public string? PlatformAdvertisingId => Read(PlatformAdvertisingIdKey);

    /// <summary>The id that the maker's apps share.</summary>
    public string? PlatformVendorId => Read(PlatformVendorIdKey);

    private static string? Read(string key) => ServiceLocator.Instance.GetService<IKRVNPersonalDataAccessService>().GetData(key) as string;
}
