/*
 * Checks the caching layer over device information, mostly through DeviceInfoCacheDecorator around
 * a scripted device. The theory reads one property several times through the decorator and
 * compares the values and the log with an entry of Rules. ScriptedDevice hands out its values in
 * order through one index, so a value that is never handed out shows that the cache answered
 * instead. The remaining tests cover allocation on repeated reads, a failing CPU load task and the
 * fallback for a platform class that cannot be found.
 */
using System.Runtime.CompilerServices;
using Nexo.Tests;
using Publisher.Tests.Kernel;
using Quenza.Core.Platform;
using Xunit;

namespace Publisher.Tests.Device;

public class DeviceInfoCacheTests : PublisherTestBase
{
    /// <summary>
    /// The text "broken" reappears in the expected warnings as "failed. (broken)", so changing it
    /// here means changing those entries too.
    /// </summary>
    private static readonly Exception Failure = new InvalidOperationException("broken");

    /// <summary>
    /// Each entry has a property, the values that the device returns one after another, the values that callers receive, and the logged
    /// warning. <see cref="Failure"/> is thrown instead of returned.
    /// </summary>
    public static TheoryData<string, object?[], object?[], string> Rules => new()
    {
        { nameof(DeviceInfoBase.UserAgent), ["", "late"], ["Unknown", "Unknown"], "returned null or empty value." },
        { nameof(DeviceInfoBase.UserAgent), ["agent", "late"], ["agent", "agent"], "" },
        { nameof(DeviceInfoBase.CarrierName), [null, "", "late"], ["Unknown", "", ""], "returned null." },
        { nameof(DeviceInfoBase.LocaleCode), ["de", "", "fr"], ["de", "Unknown", "fr"], "returned null or empty value." },
        { nameof(DeviceInfoBase.PersistentDataPath), [Failure, "late"], ["", ""], "failed. (broken)" },
        {
            nameof(DeviceInfoBase.Platform),
            [Platform.NoValue, Platform.Amazon, Platform.Web],
            [Platform.Unknown, Platform.Amazon, Platform.Amazon],
            "returned no value."
        },
        { nameof(DeviceInfoBase.ScreenWidth), [0, -1, 5, 6], [0, 0, 5, 5], "returned negative value." },
        { nameof(DeviceInfoBase.TemperatureInCelsius), [-1000f, -999f], [0f, -999f], "returned no value." },
        {
            nameof(DeviceInfoBase.PhysicalMemoryInfos),
            [Failure, null],
            [Array.Empty<PhysicalMemoryInfo>(), Array.Empty<PhysicalMemoryInfo>()],
            "failed. (broken)"
        },
        {
            nameof(DeviceInfoBase.OperatingSystemVersion),
            [null, new Version(13, 0), null],
            [null, new Version(13, 0), new Version(13, 0)],
            ""
        },
    };

    /// <summary>
    /// For ScreenWidth the device gives 0, -1, 5, 6 and callers get 0, 0, 5, 5: 0 passes without
    /// being kept, -1 becomes 0 with a warning, 5 is kept and 6 is never read. LocaleCode differs,
    /// since "fr" still comes through after "de". UserAgent keeps even its replacement "Unknown",
    /// while CarrierName retries after null but keeps an empty string.
    /// </summary>
    [Theory]
    [MemberData(nameof(Rules), DisableDiscoveryEnumeration = true)]
    public void EachPropertyIsValidatedAndCachedByItsOwnRule(
        string propertyName, object?[] deviceValues, object?[] expectedValues, string expectedWarning)
    {
        // Without pre-population the first scripted value is left for the first read below.
        var cache = new DeviceInfoCacheDecorator(new ScriptedDevice(propertyName, deviceValues), prePopulateCache: false);
        var property = typeof(DeviceInfoBase).GetProperty(propertyName)!;
        foreach (var expectedValue in expectedValues)
        {
            Assert.Equal(expectedValue, property.GetValue(cache));
        }

        // The whole log is compared, so a warning that is repeated or comes from another property
        // fails the test. The text starts with the type of the wrapped device, not of the
        // decorator.
        string[] expectedMessages = expectedWarning == "" ? [] : [$"{typeof(ScriptedDevice).FullName}.{propertyName} {expectedWarning}"];
        Assert.Equal(expectedMessages, LoggedMessages);
    }

    [Fact]
    public void CachedPropertiesAllocateNoMemory()
    {
        var device = new DeviceInfoBuilder().BuildCaching();

        // The tuples are value types, so grouping the reads adds no heap memory of its own to the
        // measurement.
        Assert.Equal(0, AllocatedMemory.Measure(() =>
        {
            _ = (device.ClientId, device.Platform, device.PersistentDataPath, device.DeviceUniqueIdentifier, device.UserAgent);
            _ = (device.ScreenWidth, device.ScreenDpi, device.DeviceMemoryMB, device.OperatingSystemVersion, device.GPUName);
        }));
    }

    [Fact]
    public void TheCpuLoadIsMinusOneIfItCannotBeRead()
    {
        // CPU load is a method that returns a task, so it cannot be an entry of Rules, whose names
        // are looked up as properties.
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
    private sealed class ScriptedDevice(string propertyName, object?[] values) : DeviceInfoDefault
    {
        /// <summary>
        /// Shared by all overridden members, which works because a single member is scripted per
        /// instance.
        /// </summary>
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

        /// <summary>
        /// The scripted exception is thrown inside the task, so the decorator meets a faulted task
        /// and not an exception from the call itself.
        /// </summary>
        public override Task<int> CPULoadPercentage() => Task.Run(() => GetNextValue<int>(nameof(CPULoadPercentage)));

        /// <summary>
        /// The compiler passes the name of the calling property. The cast unboxes without
        /// conversion, so a scripted value needs the exact type, such as -1000f for a float
        /// property.
        /// </summary>
        private T GetNextValue<T>([CallerMemberName] string requestedProperty = "")
        {
            // A read of another overridden member fails here before it can use up a scripted
            // value.
            Assert.Equal(propertyName, requestedProperty);

            var value = values[_nextIndex];
            _nextIndex++;
            // The index has already moved, so a thrown exception uses up its entry too, and the
            // next read gets the value after it.
            return value is Exception exception ? throw exception : (T)value!;
        }
    }
}
