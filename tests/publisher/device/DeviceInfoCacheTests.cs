using System.Runtime.CompilerServices;
using Nexo.Tests;
using Publisher.Tests.Kernel;
using Quenza.Core.Platform;
using Xunit;

namespace Publisher.Tests.Device;

public class DeviceInfoCacheTests : PublisherTestBase
{
    private static readonly Exception Failure = new InvalidOperationException("broken");

    public static TheoryData<string, object?[], object?[], string> Rules => new()
    {
        { nameof(DeviceInfoBase.UserAgent), ["", "late"], ["Unknown", "Unknown"], "returned null or empty value." },
        { nameof(DeviceInfoBase.UserAgent), ["agent", "late"], ["agent", "agent"], "" },
        { nameof(DeviceInfoBase.CarrierName), [null, "", "late"], ["Unknown", "", ""], "returned null." },
        { nameof(DeviceInfoBase.LocaleCode), ["de", "", "fr"], ["de", "Unknown", "fr"], "returned null or empty value." },
        { nameof(DeviceInfoBase.PersistentDataPath), [Failure, "late"], ["", ""], "failed. (broken)" },
        { nameof(DeviceInfoBase.Platform), [Platform.NoValue, Platform.Amazon, Platform.Web], [Platform.Unknown, Platform.Amazon, Platform.Amazon], "returned no value." },
        { nameof(DeviceInfoBase.ScreenWidth), [0, -1, 5, 6], [0, 0, 5, 5], "returned negative value." },
        { nameof(DeviceInfoBase.TemperatureInCelsius), [-1000f, -999f], [0f, -999f], "returned no value." },
        { nameof(DeviceInfoBase.PhysicalMemoryInfos), [Failure, null], [Array.Empty<PhysicalMemoryInfo>(), Array.Empty<PhysicalMemoryInfo>()], "failed. (broken)" },
        { nameof(DeviceInfoBase.OperatingSystemVersion), [null, new Version(13, 0), null], [null, new Version(13, 0), new Version(13, 0)], "" },
    };

    [Theory]
    [MemberData(nameof(Rules), DisableDiscoveryEnumeration = true)]
    public void EachPropertyIsValidatedAndCachedByItsOwnRule(string member, object?[] values, object?[] expected, string expectedLog)
    {
        var device = new DeviceInfoCacheDecorator(new ScriptedDevice(member, values), prePopulateCache: false);
        var property = typeof(DeviceInfoBase).GetProperty(member)!;

        Assert.Equal(expected, expected.Select(_ => property.GetValue(device)));
        Assert.Equal(expectedLog.Length == 0 ? [] : [$"{typeof(ScriptedDevice).FullName}.{member} {expectedLog}"], LoggedMessages);
    }

    [Fact]
    public void CachedPropertiesAllocateNoMemory()
    {
        var device = new DeviceInfoBuilder().BuildCaching();

        Assert.Equal(0, AllocatedMemory.Measure(() =>
        {
            _ = (device.ClientId, device.Platform, device.PersistentDataPath, device.DeviceUniqueIdentifier, device.UserAgent);
            _ = (device.ScreenWidth, device.ScreenDpi, device.DeviceMemoryMB, device.OperatingSystemVersion, device.GPUName);
        }));
    }

    [Fact]
    public void TheCpuLoadIsMinusOneIfItCannotBeRead()
    {
        var device = new DeviceInfoCacheDecorator(
            new ScriptedDevice(nameof(DeviceInfoBase.CPULoadPercentage), [Failure]), prePopulateCache: false);

        Assert.Equal(-1, device.CPULoadPercentage().Result);
    }

    [Fact]
    public void AMissingPlatformClassIsReplacedByTheDefault()
    {
        Assert.IsType<DeviceInfoDefault>(DeviceInfoBuilder.ReflectPlatformDeviceInfo("Quenza.Core.Platform.Nothing"));
        Assert.Equal(["Attempt to reflect Quenza.Core.Platform.Nothing failed.  Returning DeviceInfoDefault."], LoggedMessages);
    }

    /// <summary>Returns the given values of one property in order. Values that are exceptions are thrown.</summary>
    private sealed class ScriptedDevice(string member, object?[] values) : DeviceInfoDefault
    {
        private int _nextIndex;

        public override string UserAgent => GetNextValue<string>();

        public override string CarrierName => GetNextValue<string>();

        public override string LocaleCode => GetNextValue<string>();

        public override string PersistentDataPath => GetNextValue<string>();

        public override Platform Platform => GetNextValue<Platform>();

        public override int ScreenWidth => GetNextValue<int>();

        public override float TemperatureInCelsius => GetNextValue<float>();

        public override IReadOnlyList<PhysicalMemoryInfo> PhysicalMemoryInfos => GetNextValue<IReadOnlyList<PhysicalMemoryInfo>>();

        public override Version? OperatingSystemVersion => GetNextValue<Version?>();

        public override Task<int> CPULoadPercentage() => Task.Run(() => GetNextValue<int>(nameof(CPULoadPercentage)));

        private T GetNextValue<T>([CallerMemberName] string caller = "")
        {
            Assert.Equal(member, caller);

            var value = values[_nextIndex];
            _nextIndex++;
            return value is Exception exception ? throw exception : (T)value!;
        }
    }
}
