/*
 * Tests the device information that comes out of the real dependency setup while a simulated phone
 * answers. A test usually adjusts PlatformServices, builds a DeviceInfoBase with CreateDeviceInfo,
 * runs frames on Host so that asynchronous IDs can arrive, and then compares properties and the
 * log. Order matters: phone profiles are set before the device information is built, and the IDs
 * stay "Unknown" until the frames have run. The last tests cover the stored device ID and the
 * selection of memory counters.
 */
using System.Globalization;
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
    /// <summary>
    /// 32 hexadecimal digits and 4 hyphens.
    /// </summary>
    private const int GuidLength = 36;

    /// <summary>The number of frames after which the phone has returned its advertising ID and its app set ID.</summary>
    private const int FramesUntilIdsArrive = 2;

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

        var screenSize = device.MainDisplayPhysicalSize;
        // The physical size is in inches: 1080 x 1920 pixels have a diagonal of about 2202.9
        // pixels, which at 420 dots per inch gives 5.245, within the tolerance of 5.25.
        var diagonalInInches = Math.Sqrt(Math.Pow(screenSize.Width, 2) + Math.Pow(screenSize.Height, 2));
        Assert.Equal(5.25, diagonalInInches, tolerance: 0.01);
        Assert.EndsWith("; Orchado Phone_", device.UserAgent, StringComparison.Ordinal);

        // The size is delivered as text, so it is parsed first. Single also requires that exactly
        // one storage volume is reported.
        var freeBytes = long.Parse(Assert.Single(device.DeviceStorageInfos).RemainingSizeInBytes, CultureInfo.InvariantCulture);
        Assert.InRange(freeBytes, 1, long.MaxValue);
    }

    [Fact]
    public void EveryPropertyCanBeReadWithoutWarnings()
    {
        var device = CreateDeviceInfo();
        // The IDs have to arrive first, so that the loop reads them in their final state.
        Host.RunFrames(FramesUntilIdsArrive);

        // Reflection includes properties that are added later, so a new one that logs a warning on
        // this phone fails the test without being listed here.
        foreach (var property in typeof(DeviceInfoBase).GetProperties())
        {
            _ = property.GetValue(device);
        }

        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void ATabletIsDetected()
    {
        // The profile is chosen before the device information is built, so that nothing can have
        // been read from the default phone.
        PlatformServices.Phone.Profile = PhoneProfile.Tablet;
        var tablet = CreateDeviceInfo();
        Assert.Equal(ClientId.AndroidTablet, tablet.ClientId);
        Assert.Equal(Platform.Android, tablet.Platform);
    }

    /// <summary>Amazon's devices have an advertising ID of their own.</summary>
    [Fact]
    public void AnAmazonTabletIsDetected()
    {
        PlatformServices.Phone.Profile = PhoneProfile.AmazonTablet;
        var tablet = CreateDeviceInfo();
        Host.RunFrames(FramesUntilIdsArrive);
        Assert.Equal(ClientId.Kindle, tablet.ClientId);
        Assert.Equal(Platform.Amazon, tablet.Platform);
        Assert.Equal(PlatformServices.AdvertisingId.Value, tablet.AmazonAdvertisingId);
        // The same ID service supplies the value, but it is reported under the Amazon property
        // alone.
        Assert.Equal("Unknown", tablet.GoogleAdvertisingId);
    }

    /// <summary>The phone returns the ID after a few frames, unless it does not respond or the player has limited tracking.</summary>
    [Theory]
    [InlineData(true, false, true)]
    [InlineData(true, true, false)]
    [InlineData(false, false, false)]
    public void TheAdvertisingIdIsUnknownUntilThePhoneReturnsIt(bool isResponding, bool isTrackingLimited, bool isAvailableLater)
    {
        PlatformServices.AdvertisingId.IsResponding = isResponding;
        PlatformServices.AdvertisingId.IsTrackingLimited = isTrackingLimited;
        var device = CreateDeviceInfo();
        // No frame has run yet, so even a responding phone has not delivered the ID. Until then
        // tracking counts as disabled, not as unknown.
        Assert.Equal("Unknown", device.GoogleAdvertisingId);
        Assert.Equal(TriState.False, device.IsAdTrackingEnabled);

        Host.RunFrames(FramesUntilIdsArrive);
        // A limited player and a silent phone look the same to callers: the ID stays "Unknown" and
        // tracking stays disabled.
        Assert.Equal(isAvailableLater ? PlatformServices.AdvertisingId.Value : "Unknown", device.GoogleAdvertisingId);
        Assert.Equal(isAvailableLater ? TriState.True : TriState.False, device.IsAdTrackingEnabled);
    }

    [Fact]
    public void TheMainThreadNeverWaitsForTheAppSetId()
    {
        var device = CreateDeviceInfo();
        // This read is on the main thread, which also runs the frames that deliver the ID. Waiting
        // here would block that delivery, so the placeholder is returned at once.
        Assert.Equal("Unknown", device.GoogleAppSetId);

        // A pool thread may wait for the ID, because the main thread goes on to run the frames
        // below.
        var appSetIdTask = Task.Run(() => device.GoogleAppSetId);
        Host.RunFrames(FramesUntilIdsArrive);
        WaitFor(appSetIdTask);
        Assert.Equal(PlatformServices.AppSetId.Value, appSetIdTask.Result);
        // The main thread gets the real ID once it has arrived, so the earlier "Unknown" was not
        // kept.
        Assert.Equal(PlatformServices.AppSetId.Value, device.GoogleAppSetId);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void TheAppSetIdIsUnknownWithoutPlayServices()
    {
        var device = CreateDeviceInfo();
        PlatformServices.Phone.HasPlayServices = false;
        Assert.Equal("Unknown", device.GoogleAppSetId);
        // Missing Play services are an expected condition and not a failure, so nothing is logged.
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void OtherThreadsStopWaitingForTheAppSetIdAfterATimeout()
    {
        var device = CreateDeviceInfo();
        var appSetIdTask = Task.Run(() => device.GoogleAppSetId);

        // No frames run, so the ID never arrives. The thread may start to wait at any time, so the clock advances until its timeout.
        var hasStoppedWaiting = SpinWait.SpinUntil(
            () =>
            {
                Host.Now += TimeSpan.FromSeconds(1);
                return appSetIdTask.Wait(millisecondsTimeout: 1);
            },
            TimeSpan.FromSeconds(20));
        // The 20 seconds above are real time and only keep the test from hanging. The timeout
        // under test follows Host.Now, which jumps by a second in each round.
        Assert.True(hasStoppedWaiting);
        Assert.Equal("Unknown", appSetIdTask.Result);
        // Unlike the main thread's early read, a wait that times out is reported, and exactly
        // once.
        Assert.StartsWith("Exception while getting the App Set Id. Defaulting to UnknownValue", Assert.Single(LoggedMessages));
    }

    [Fact]
    public void TheDeviceIdSurvivesARestart()
    {
        var dataFolder = Directory.CreateTempSubdirectory("orchado-").FullName;
        // Each call starts and disposes a host of its own on the same folder, so the second call
        // can only match the first through what was saved there.
        var firstId = ReadDeviceId(dataFolder);
        var idAfterRestart = ReadDeviceId(dataFolder);
        Directory.Delete(dataFolder, recursive: true);

        Assert.Equal(GuidLength, firstId.Length);
        Assert.Equal(firstId, idAfterRestart);
    }

    [Fact]
    public void TheDeviceHasAnIdEvenIfItCannotBeSaved()
    {
        // Preferences cannot be saved after the game has quit.
        GameLoop.Quit();

        // The class is created directly, without the builder. The failed save is logged once and
        // the new ID is still returned.
        var id = new DeviceInfoNexoAndroid().DeviceUniqueIdentifier;

        Assert.Equal(GuidLength, id.Length);
        Assert.StartsWith("msg=\"Caught exception\" class=\"DeviceInfoNexoCommon\" key=", Assert.Single(LoggedMessages));

        // The ID identifies the player's device, so it must not appear in the log.
        Assert.DoesNotContain(id, LoggedMessages[0]);
    }

    [Fact]
    public void OnlyTheRequestedMemoryCountersAreRead()
    {
        var memory = CreateDeviceInfo().GetMemoryUtilizationInfo(MemoryUtilizationCounters.SystemUsedMemory);

        // The values are in megabytes. Counters that were not requested are 0.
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
    public void OnlyTheFirstSelectionOfCountersApplies(MemoryUtilizationCounters counters, bool isRecorded)
    {
        var recorder = new MemoryUtilizationRecorder();
        // This first call fixes the selection. The call after it asks for all counters and has no
        // effect, which is why All is expected to be false.
        recorder.PerformanceMemoryUtilizationInit(MemoryUtilizationCounters.GcUsedMemory | MemoryUtilizationCounters.SystemUsedMemory);
        recorder.PerformanceMemoryUtilizationInit(MemoryUtilizationCounters.All);

        // Every requested counter must be selected: GC with system memory passes, but GC with
        // audio memory fails because audio was not in the first selection.
        Assert.Equal(isRecorded, recorder.ShouldRecordCounter(counters));
    }

    /// <summary>
    /// The ID is read before the host is disposed at the end of the method, so a caller gets it
    /// from a host that was still running.
    /// </summary>
    private static string ReadDeviceId(string dataFolder)
    {
        using var host = new HeadlessHost(dataFolder: dataFolder);
        return CreateDeviceInfo().DeviceUniqueIdentifier;
    }

    /// <summary>
    /// Builds a new dependency container on each call, so a test gets device information that
    /// reflects the phone settings it has just made. The union check makes a broken registration
    /// fail here instead of in a later assertion.
    /// </summary>
    private static DeviceInfoBase CreateDeviceInfo()
    {
        var builder = new Qdk.Builder(new QdkSettings("", ""));
        builder.Register<QdkDependencyCorePlatform>();
        return builder.Build(validateDependencyUnions: true).Get<DeviceInfoBase>();
    }
}
