using Nexo;
using Outside;
using Outside.Phone;
using Publisher.Tests.Kernel;
using Quenza.Core;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Device;

/// <summary>Tests the device information that the publisher's packages read from the simulated phone.</summary>
public class PhoneInfoTests : PublisherTestBase
{
    [Fact]
    public void TheDeviceIsAPhoneByDefault()
    {
        var device = CreateDeviceInfo();

        Assert.Equal(ClientId.AndroidPhone, device.ClientId);
        Assert.Equal(Platform.Android, device.Platform);
        Assert.Equal(FormFactor.Phone, device.FormFactor);
        Assert.Equal(new Version(13, 0), device.OperatingSystemVersion);
        Assert.Equal(1080, device.ScreenWidth);
        Assert.Equal(1920, device.ScreenHeight);
        Assert.Equal(420.0, device.ScreenDpi);
        Assert.Equal("1080 x 1920", device.MainDisplaySize.ToString());
        Assert.Equal(
            5.25, Math.Sqrt(Math.Pow(device.MainDisplayPhysicalSize.Width, 2) + Math.Pow(device.MainDisplayPhysicalSize.Height, 2)), 0.01);
        Assert.EndsWith("; Orchado Phone_", device.UserAgent, StringComparison.Ordinal);
        Assert.InRange(long.Parse(Assert.Single(device.DeviceStorageInfos).RemainingSizeInBytes, null), 1, long.MaxValue);
    }

    [Fact]
    public void EveryPropertyHasAValue()
    {
        var device = CreateDeviceInfo();
        Host.RunFrames(2);

        foreach (var property in typeof(DeviceInfoBase).GetProperties())
        {
            _ = property.GetValue(device);
        }

        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void TheDeviceProfileCanBeChanged()
    {
        PlatformServices.Phone.Profile = PhoneProfile.Tablet;
        Assert.Equal(ClientId.AndroidTablet, CreateDeviceInfo().ClientId);
        Assert.Equal(Platform.Android, CreateDeviceInfo().Platform);

        PlatformServices.Phone.Profile = PhoneProfile.AmazonTablet;
        var amazon = CreateDeviceInfo();
        Host.RunFrames(2);
        Assert.Equal(ClientId.Kindle, amazon.ClientId);
        Assert.Equal(Platform.Amazon, amazon.Platform);
        Assert.Equal(PlatformServices.AdvertisingId.Value, amazon.AmazonAdvertisingId);
        Assert.Equal("Unknown", amazon.GoogleAdvertisingId);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(true, true)]
    [InlineData(false, false)]
    public void TheAdvertisingIdIsAvailableLaterOrNever(bool isResponding, bool isLimited)
    {
        PlatformServices.AdvertisingId.IsResponding = isResponding;
        PlatformServices.AdvertisingId.IsTrackingLimited = isLimited;
        var device = CreateDeviceInfo();
        Assert.Equal("Unknown", device.GoogleAdvertisingId);
        Assert.Equal(TriState.False, device.IsAdTrackingEnabled);

        Host.RunFrames(2);
        var isAvailable = isResponding && !isLimited;
        Assert.Equal(isAvailable ? PlatformServices.AdvertisingId.Value : "Unknown", device.GoogleAdvertisingId);
        Assert.Equal(isAvailable ? TriState.True : TriState.False, device.IsAdTrackingEnabled);
    }

    [Fact]
    public void TheMainThreadNeverWaitsForTheAppSetId()
    {
        var device = CreateDeviceInfo();
        Assert.Equal("Unknown", device.GoogleAppSetId);

        var appSetId = Task.Run(() => device.GoogleAppSetId);
        Host.RunFrames(2);
        WaitFor(appSetId);
        Assert.Equal(PlatformServices.AppSetId.Value, appSetId.Result);
        Assert.Equal(PlatformServices.AppSetId.Value, device.GoogleAppSetId);

        PlatformServices.Phone.HasPlayServices = false;
        Assert.Equal("Unknown", device.GoogleAppSetId);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void OtherThreadsStopWaitingForTheAppSetId()
    {
        var device = CreateDeviceInfo();
        var appSetId = Task.Run(() => device.GoogleAppSetId);
        while (!appSetId.IsCompleted)
        {
            Host.Now += TimeSpan.FromSeconds(1);
            Thread.Sleep(1);
        }

        Assert.Equal("Unknown", appSetId.Result);
        Assert.StartsWith("Exception while getting the App Set Id. Defaulting to UnknownValue", Assert.Single(LoggedMessages));
    }

    [Fact]
    public void TheDeviceIdSurvivesARestart()
    {
        var folder = Directory.CreateTempSubdirectory("orchado-").FullName;
        string[] ids = [ReadId(folder), ReadId(folder)];
        Directory.Delete(folder, recursive: true);

        Assert.Equal(36, ids[0].Length);
        Assert.Equal(ids[0], ids[1]);
    }

    [Fact]
    public void TheDeviceHasAnIdEvenIfItCannotBeSaved()
    {
        GameLoop.Quit();

        var id = new DeviceInfoNexoAndroid().DeviceUniqueIdentifier;

        Assert.Equal(36, id.Length);
        Assert.StartsWith("msg=\"Caught exception\" class=\"DeviceInfoNexoCommon\" key=", Assert.Single(LoggedMessages));
        Assert.DoesNotContain(id, LoggedMessages[0]);
    }

    [Fact]
    public void OnlyTheRequestedMemoryCountersAreRead()
    {
        var memory = CreateDeviceInfo().GetMemoryUtilizationInfo(MemoryUtilizationCounters.SystemUsedMemory);

        Assert.InRange(memory.SystemUsedMemory, 10, 100_000);
        Assert.Equal(0, memory.GCUsedMemory);
        Assert.Equal(0, memory.TotalUsedMemory);
        Assert.Equal("Nexo Memory Profiler", memory.PerformanceProfile);
    }

    [Theory]
    [InlineData(MemoryUtilizationCounters.GcUsedMemory, true)]
    [InlineData(MemoryUtilizationCounters.GcUsedMemory | MemoryUtilizationCounters.SystemUsedMemory, true)]
    [InlineData(MemoryUtilizationCounters.GcUsedMemory | MemoryUtilizationCounters.AudioUsedMemory, false)]
    [InlineData(MemoryUtilizationCounters.All, false)]
    public void OnlyTheFirstSelectionOfCountersApplies(MemoryUtilizationCounters counters, bool isChosen)
    {
        var recorder = new MemoryUtilizationRecorder();
        recorder.PerformanceMemoryUtilizationInit(MemoryUtilizationCounters.GcUsedMemory | MemoryUtilizationCounters.SystemUsedMemory);
        recorder.PerformanceMemoryUtilizationInit(MemoryUtilizationCounters.All);

        Assert.Equal(isChosen, recorder.ShouldRecordCounter(counters));
    }

    private static string ReadId(string folder)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        return CreateDeviceInfo().DeviceUniqueIdentifier;
    }

    private static DeviceInfoBase CreateDeviceInfo()
    {
        var builder = new Qdk.Builder(new QdkSettings("", ""));
        builder.Register<QdkDependencyCorePlatform>();
        return builder.Build(validateDependencyUnions: true).Get<DeviceInfoBase>();
    }
}
