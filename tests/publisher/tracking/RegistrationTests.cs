/*
 * Checks that the dependency container can assemble the tracking service from its registrations,
 * with a disk, without one, and with invalid settings. Each test gets a builder from
 * CreateBuilder, may replace a factory on it, then builds the container and asks it for services.
 * The data folder that the device reports decides whether events are stored in files or in memory.
 */
using Publisher.Tests.Kernel;
using Quenza.Core;
using Quenza.Core.Net.Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Durezazi.Duvaz.Impl;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Tracking;

public class RegistrationTests : PublisherTestBase
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheContainerHasASingleTrackingServiceWithOrWithoutADisk(bool hasDisk)
    {
        using var container = CreateBuilder(hasDisk ? Host.DataFolder : "").Build(validateDependencyUnions: true);

        // The base type and the derived type must resolve to one object; two services would each
        // have queues of their own.
        Assert.Same(container.Get<BatchedTrackServiceBase>(), container.Get<TrackServiceBase>());
        Assert.Same(container.Get<TrackHooks>(), container.Get<TrackHooksBase>());
        Assert.Equal(TimeSpan.FromMinutes(1), container.Get<TrackHeartbeatSettings>().Interval);
        Assert.True(container.Get<TrackServiceBase>().LogCount("bread").Result.IsSuccessful);
    }

    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 3)]
    public void AllThreeQueuesStoreTheirEventsInMemoryWithoutADisk(bool hasDisk, int expectedMessageCount)
    {
        // Has to be set before the container is built, because the messages counted below are
        // logged while the service is being created.
        MinimumLogLevel = LogLevel.Info;
        using var container = CreateBuilder(hasDisk ? Host.DataFolder : "").Build(validateDependencyUnions: true);
        Assert.NotNull(container.Get<TrackServiceBase>());

        // Without a disk there is no file storage to resolve, and each of the three queues logs
        // its fallback to memory once.
        Assert.Equal(hasDisk, container.Get<HighPriorityFileTrackStorage>() != null);
        Assert.Equal(
            expectedMessageCount,
            LoggedMessages.Count(static message => message.Contains("track calls storage in memory", StringComparison.Ordinal)));
    }

    [Fact]
    public void InvalidSettingsDisableTrackingWithoutAnException()
    {
        var builder = CreateBuilder(Host.DataFolder);
        // A limit of -1 fails validation, so no settings result and the service lacks that
        // parameter.
        builder.SetFactory(static _ =>
        {
            var invalidSettings = BatchedTrackSettings.DefaultBuilder;
            invalidSettings.MaxCallsSentBeforeFlood = -1;
            return invalidSettings;
        });
        using var container = builder.Build(validateDependencyUnions: true);

        // The log names the missing parameter of the tracking service.
        Assert.Contains(TakeLoggedMessages(), static message => message.EndsWith(" batchedTrackSettings", StringComparison.Ordinal));
        // The container still supplies a service, whose calls report failure instead of throwing.
        Assert.False(container.Get<TrackServiceBase>().LogCount("bread").Result.IsSuccessful);
    }

    /// <summary>Registers the tracking service and everything that it needs.</summary>
    /// <param name="dataFolder">The folder for stored events, or an empty string if the device has no disk.</param>
    private static Qdk.Builder CreateBuilder(string dataFolder)
    {
        const string AppId = "77";
        var builder = new Qdk.Builder(new QdkSettings(AppId, "1.0"));
        builder.Register<QdkDependencyCoreNetNexo>();
        builder.Register<QdkDependencyCoreUtilNexo>();
        builder.Register<QdkDependencyServicesTrack>();
        builder.SetFactory(static container => new ServicesSettings.Builder
        {
            QuenzaAppId = AppId,
            ThreadDispatcher = container.Get<ThreadDispatcherBase>(),
        }.Build());
        builder.SetFactory<DeviceInfoBase>(_ => new DeviceWithDataPath(dataFolder));
        return builder;
    }

    /// <summary>
    /// Changes only the data path and leaves the other device values to the default; an empty path
    /// stands for a missing disk.
    /// </summary>
    private sealed class DeviceWithDataPath(string dataFolder) : DeviceInfoWrapper(new DeviceInfoDefault())
    {
        public override string PersistentDataPath => dataFolder;
    }
}
