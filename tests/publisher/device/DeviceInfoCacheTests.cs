using System.Runtime.CompilerServices;
using Nexo.Tests;
using Publisher.Tests.Kernel;
using Quenza.Core.Platform;
using Xunit;

namespace Publisher.Tests.Device;

public class DeviceInfoCacheTests : KernelTest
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
    public void EachFactIsCheckedAndKeptByItsOwnRule(string member, object?[] answers, object?[] expected, string complaint)
    {
        var device = new DeviceInfoCacheDecorator(new ScriptedDevice(member, answers), prePopulateCache: false);
        var read = typeof(DeviceInfoBase).GetProperty(member)!;

        Assert.Equal(expected, expected.Select(_ => read.GetValue(device)));
        Assert.Equal(complaint.Length == 0 ? [] : [$"{typeof(ScriptedDevice).FullName}.{member} {complaint}"], Logged);
    }

    [Fact]
    public void RememberedFactsCostNothing()
    {
        var device = new DeviceInfoBuilder().BuildCaching();

        Assert.Equal(0, AllocatedMemory.Measure(() =>
        {
            _ = (device.ClientId, device.Platform, device.PersistentDataPath, device.DeviceUniqueIdentifier, device.UserAgent);
            _ = (device.ScreenWidth, device.ScreenDpi, device.DeviceMemoryMB, device.OperatingSystemVersion, device.GPUName);
        }));
    }

    [Fact]
    public void AProcessorThatCannotBeAskedHasNoLoad()
    {
        var device = new DeviceInfoCacheDecorator(new ScriptedDevice(nameof(DeviceInfoBase.CPULoadPercentage), [Failure]), prePopulateCache: false);

        Assert.Equal(-1, device.CPULoadPercentage().Result);
    }

    [Fact]
    public void AMissingPlatformIsReplaced()
    {
        Assert.IsType<DeviceInfoDefault>(DeviceInfoBuilder.ReflectPlatformDeviceInfo("Quenza.Core.Platform.Nothing"));
        Assert.Equal(["Attempt to reflect Quenza.Core.Platform.Nothing failed.  Returning DeviceInfoDefault."], Logged);
    }

    /// <summary>Answers one member from a list, and fails where the list holds an error.</summary>
    private sealed class ScriptedDevice(string member, object?[] answers) : DeviceInfoDefault
    {
        private int _next;

        public override string UserAgent => Next<string>();

        public override string CarrierName => Next<string>();

        public override string LocaleCode => Next<string>();

        public override string PersistentDataPath => Next<string>();

        public override Platform Platform => Next<Platform>();

        public override int ScreenWidth => Next<int>();

        public override float TemperatureInCelsius => Next<float>();

        public override IReadOnlyList<PhysicalMemoryInfo> PhysicalMemoryInfos => Next<IReadOnlyList<PhysicalMemoryInfo>>();

        public override Version? OperatingSystemVersion => Next<Version?>();

        public override Task<int> CPULoadPercentage() => Task.Run(() => Next<int>(nameof(CPULoadPercentage)));

        private T Next<T>([CallerMemberName] string caller = "")
        {
            Assert.Equal(member, caller);
            return answers[_next++] is Exception e ? throw e : (T)answers[_next - 1]!;
        }
    }
}
