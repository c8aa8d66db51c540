/*
 * Checks what the device information reports about the simulated phone, from screen and platform
 * to advertising IDs, stored device ID and memory counters. Describe builds a fresh DeviceInfoBase
 * through the dependency builder, and the tests steer the phone through PlatformServices and time
 * through Host. Answers that come asynchronously need two frames before they are read. Most
 * comparisons use tuples, so related facts are checked in one step.
 */
using Nexo;
using Outside;
using Outside.Phone;
using Publisher.Tests.Kernel;
using Quenza.Core;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Device;

/// <summary>What the publisher's packages learn of the phone that stands in for a real one.</summary>
public class PhoneTests : KernelTest
{
    [Fact]
    public void TheGameRunsOnAPhone()
    {
        var device = Describe();

        Assert.Equal(
            (ClientId.AndroidPhone, Platform.Android, FormFactor.Phone, new Version(13, 0), 1080, 1920, 420.0),
            (device.ClientId, device.Platform, device.FormFactor, device.OperatingSystemVersion, device.ScreenWidth, device.ScreenHeight, device.ScreenDpi));
        Assert.Equal("1080 x 1920", device.MainDisplaySize.ToString());
        // Pythagoras on the size in inches: about 2202.9 pixels of diagonal at 420 dots per inch
        // make 5.245, which the tolerance of 0.01 accepts as 5.25.
        Assert.Equal(5.25, Math.Sqrt(Math.Pow(device.MainDisplayPhysicalSize.Width, 2) + Math.Pow(device.MainDisplayPhysicalSize.Height, 2)), 0.01);
        Assert.EndsWith("; Orchado Phone_", device.UserAgent, StringComparison.Ordinal);
        Assert.InRange(long.Parse(Assert.Single(device.DeviceStorageInfos).RemainingSizeInBytes, null), 1, long.MaxValue);
    }

    [Fact]
    public void EveryFactHasAnAnswer()
    {
        var device = Describe();
        // Two frames let the phone return its IDs before they are read.
        Host.RunFrames(2);

        foreach (var fact in typeof(DeviceInfoBase).GetProperties())
        {
            _ = fact.GetValue(device);
        }

        // The values themselves are ignored. What counts is that no property throws or logs
        // anything on the default phone.
        Assert.Empty(Logged);
    }

    [Fact]
    public void ADeveloperCanChooseAnotherDevice()
    {
        PlatformServices.Phone.Profile = PhoneProfile.Tablet;
        // Describe runs once for each value, and both device descriptions see the tablet because
        // the profile was set before.
        Assert.Equal((ClientId.AndroidTablet, Platform.Android), (Describe().ClientId, Describe().Platform));

        PlatformServices.Phone.Profile = PhoneProfile.AmazonTablet;
        var amazon = Describe();
        // The profile decides the client and platform, but the advertising ID still needs its two
        // frames.
        Host.RunFrames(2);
        Assert.Equal((ClientId.Kindle, Platform.Amazon), (amazon.ClientId, amazon.Platform));
        Assert.Equal((PlatformServices.AdvertisingId.Value, "Unknown"), (amazon.AmazonAdvertisingId, amazon.GoogleAdvertisingId));
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(true, true)]
    [InlineData(false, false)]
    public void TheAdvertisingIdComesLaterOrNever(bool isAnswering, bool isLimited)
    {
        (PlatformServices.AdvertisingId.IsResponding, PlatformServices.AdvertisingId.IsTrackingLimited) = (isAnswering, isLimited);
        var device = Describe();
        // The same result is expected in all three cases, because no frame has run that could
        // deliver an ID.
        Assert.Equal(("Unknown", TriState.False), (device.GoogleAdvertisingId, device.IsAdTrackingEnabled));

        Host.RunFrames(2);
        // The ID appears only if the phone answers and tracking is not limited. Otherwise the
        // state from before the frames remains, with tracking reported as off.
        Assert.Equal(
            isAnswering && !isLimited ? (PlatformServices.AdvertisingId.Value, TriState.True) : ("Unknown", TriState.False),
            (device.GoogleAdvertisingId, device.IsAdTrackingEnabled));
    }

    [Fact]
    public void TheMainThreadNeverWaitsForTheAppSetId()
    {
        var device = Describe();
        // The main thread gets a placeholder at once. If it waited, the frames that bring the ID
        // could not run.
        Assert.Equal("Unknown", device.GoogleAppSetId);

        // This read runs on another thread and may wait, while the test's own thread runs the
        // frames that let it finish.
        var asked = Task.Run(() => device.GoogleAppSetId);
        Host.RunFrames(2);
        Finish(asked);
        Assert.Equal((PlatformServices.AppSetId.Value, PlatformServices.AppSetId.Value), (asked.Result, device.GoogleAppSetId));

        PlatformServices.Phone.HasPlayServices = false;
        // The ID was available a moment ago, so the answer depends on Play services at each read
        // and an ID that was once received is not held on to.
        Assert.Equal("Unknown", device.GoogleAppSetId);
        Assert.Empty(Logged);
    }

    [Fact]
    public void AnotherThreadGivesUpOnTheAppSetId()
    {
        var device = Describe();
        var asked = Task.Run(() => device.GoogleAppSetId);
        // No frames run, so the ID cannot arrive and only the timeout ends the read. The clock
        // moves on in every round because the other thread may begin its wait late, and a single
        // jump could come before it.
        while (!asked.IsCompleted)
        {
            Host.Now += TimeSpan.FromSeconds(1);
            Thread.Sleep(1);
        }

        Assert.Equal("Unknown", asked.Result);
        // Giving up is logged exactly once, in contrast to the silent placeholder on the main
        // thread.
        Assert.StartsWith("Exception while getting the App Set Id. Defaulting to UnknownValue", Assert.Single(Logged));
    }

    [Fact]
    public void TheDeviceKeepsItsIdOverRestarts()
    {
        var folder = Directory.CreateTempSubdirectory("orchado-").FullName;
        // The elements are evaluated from left to right, so the first run has been disposed before
        // the second starts on the same folder.
        string[] ids = [ReadId(folder), ReadId(folder)];
        Directory.Delete(folder, true);

        Assert.Equal(36, ids[0].Length);
        Assert.Equal(ids[0], ids[1]);
    }

    [Fact]
    public void ADeviceWhoseDiskRefusesStillHasAnId()
    {
        // Preferences can no longer be saved once the game loop has quit, which makes the attempt
        // to store the new ID fail.
        GameLoop.Quit();

        var id = new DeviceInfoNexoAndroid().DeviceUniqueIdentifier;

        Assert.Equal(36, id.Length);
        Assert.StartsWith("msg=\"Caught exception\" class=\"DeviceInfoNexoCommon\" key=", Assert.Single(Logged));
        // The log entry contains a key but must not reveal the ID, which identifies the device.
        Assert.DoesNotContain(id, Logged[0]);
    }

    [Fact]
    public void MemoryIsToldForTheChosenCountersAlone()
    {
        var used = Describe().GetMemoryUtilizationInfo(MemoryUtilizationCounters.SystemUsedMemory);

        Assert.InRange(used.SystemUsedMemory, 10, 100_000);
        // Counters that were not asked for stay 0 instead of being filled in as well.
        Assert.Equal((0, 0, "Nexo Memory Profiler"), (used.GCUsedMemory, used.TotalUsedMemory, used.PerformanceProfile));
    }

    [Theory]
    [InlineData(MemoryUtilizationCounters.GcUsedMemory, true)]
    [InlineData(MemoryUtilizationCounters.GcUsedMemory | MemoryUtilizationCounters.SystemUsedMemory, true)]
    [InlineData(MemoryUtilizationCounters.GcUsedMemory | MemoryUtilizationCounters.AudioUsedMemory, false)]
    [InlineData(MemoryUtilizationCounters.All, false)]
    public void TheFirstChoiceOfCountersStays(MemoryUtilizationCounters counters, bool isChosen)
    {
        var recorder = new MemoryUtilizationRecorder();
        recorder.PerformanceMemoryUtilizationInit(MemoryUtilizationCounters.GcUsedMemory | MemoryUtilizationCounters.SystemUsedMemory);
        // This wider choice comes second and is ignored, so All is not recorded afterwards.
        recorder.PerformanceMemoryUtilizationInit(MemoryUtilizationCounters.All);

        // A combination counts only if all its counters were chosen: GC with audio is refused
        // although GC alone is accepted.
        Assert.Equal(isChosen, recorder.ShouldRecordCounter(counters));
    }

    /// <summary>
    /// The host lives for one call, so two calls with the same folder act like a game that is
    /// closed and started again.
    /// </summary>
    private static string ReadId(string folder)
    {
        using var run = new HeadlessHost(dataFolder: folder);
        return Describe().DeviceUniqueIdentifier;
    }

    private static DeviceInfoBase Describe()
    {
        var builder = new Qdk.Builder(new QdkSettings("", ""));
        builder.Register<QdkDependencyCorePlatform>();
        return builder.Build(true).Get<DeviceInfoBase>();
    }
}
