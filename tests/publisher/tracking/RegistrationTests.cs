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
        MinimumLogLevel = LogLevel.Info;
        using var container = CreateBuilder(hasDisk ? Host.DataFolder : "").Build(validateDependencyUnions: true);

        Assert.Same(container.Get<BatchedTrackServiceBase>(), container.Get<TrackServiceBase>());
        Assert.Same(container.Get<TrackHooks>(), container.Get<TrackHooksBase>());
        Assert.Equal(TimeSpan.FromMinutes(1), container.Get<TrackHeartbeatSettings>().Interval);
        Assert.Equal(hasDisk, container.Get<HighPriorityFileTrackStorage>() != null);
        Assert.Equal(
            hasDisk ? 0 : 3, LoggedMessages.Count(static line => line.Contains("track calls storage in memory", StringComparison.Ordinal)));
        Assert.True(container.Get<TrackServiceBase>().LogCount("bread").Result.IsSuccessful);
    }

    [Fact]
    public void InvalidSettingsDisableOnlyTracking()
    {
        var builder = CreateBuilder(Host.DataFolder);
        builder.SetFactory(static _ =>
        {
            var settings = BatchedTrackSettings.DefaultBuilder;
            settings.MaxCallsSentBeforeFlood = -1;
            return settings;
        });
        using var container = builder.Build(validateDependencyUnions: true);

        Assert.Contains(TakeLoggedMessages(), static line => line.EndsWith(" batchedTrackSettings", StringComparison.Ordinal));
        Assert.False(container.Get<TrackServiceBase>().LogCount("bread").Result.IsSuccessful);
    }

    private static Qdk.Builder CreateBuilder(string folder)
    {
        var builder = new Qdk.Builder(new QdkSettings("77", "1.0"));
        builder.Register<QdkDependencyCoreNetNexo>();
        builder.Register<QdkDependencyCoreUtilNexo>();
        builder.Register<QdkDependencyServicesTrack>();
        builder.SetFactory(static container => new ServicesSettings.Builder
        {
            QuenzaAppId = "77",
            ThreadDispatcher = container.Get<ThreadDispatcherBase>(),
        }.Build());
        builder.SetFactory<DeviceInfoBase>(_ => new DeviceWithDataPath(folder));
        return builder;
    }

    private sealed class DeviceWithDataPath(string folder) : DeviceInfoWrapper(new DeviceInfoDefault())
    {
        public override string PersistentDataPath => folder;
    }
}
