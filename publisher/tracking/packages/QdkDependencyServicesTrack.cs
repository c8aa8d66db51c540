/*
 * Tells the SDK's container how to create the tracking services. Init only registers factories,
 * and each factory fetches what it needs from the initializer it is given. Settings come first in
 * the chain: the batch settings builder feeds TrackSettings, which most other factories read.
 * TrackServiceJson creates the track calls, the three storages keep them on disk, and
 * BatchedTrackService combines both with the network state, the heartbeat and the priority
 * resolver. Code that asks for TrackServiceBase gets the batched service, while TrackServiceJson
 * stays available under its own type.
 */
using Nexo;
using Quenza.Core;
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz.Impl;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Pallix;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Registers the tracking services. <see cref="TrackServiceBase"/> resolves to the service that sends batches.</summary>
public class QdkDependencyServicesTrack : Core.Qdk.Dependency<
    QdkDependencyCoreNet, QdkDependencyCorePlatform, QdkDependencyCoreUtil, QdkDependencyServicesCommon, QdkDependencyServicesPallix>
{
    /// <summary>
    /// The factories are static lambdas, so they can't capture qdkBuilder or other state from this
    /// method. Whatever they need must be registered here or by one of the dependencies named in
    /// the class declaration.
    /// </summary>
    public override void Init(Core.Qdk.Builder qdkBuilder)
    {
        RegisterSettings(qdkBuilder);
        qdkBuilder.SetFactory(static _ => new TrackHooks());
        // Forwards to the TrackHooks registration instead of creating hooks of its own, so code
        // that knows only the base type is served by the same factory as the services below.
        qdkBuilder.SetFactory<TrackHooksBase>(static initializer => initializer.Get<TrackHooks>());
        qdkBuilder.SetFactory<TrackAppLoadIdProviderBase>(static initializer => new TrackAppLoadIdProvider(
            initializer.Get<PreferencesBase>(),
            initializer.Get<ServiceClientBase>(),
            initializer.Get<TrackHooks>(),
            initializer.Get<DeviceInfoBase>(),
            initializer.Get<TrackSettings>().AppVersion,
            initializer.Get<TrackSettings>().InitializeForServer));
        qdkBuilder.SetFactory<TrackAppTransparencyProviderBase>(static initializer => new TrackAppTransparencyProvider(
            initializer.Get<PreferencesBase>(), initializer.Get<DeviceInfoBase>(), initializer.Get<TrackSettings>().InitializeForServer));
        // Registered under its concrete type because the batched service and CreateStorage both
        // ask for exactly this class. This factory must not ask for a storage: creating a storage
        // needs this service, so the two would wait for each other.
        qdkBuilder.SetFactory(static initializer => new TrackServiceJson(
            initializer.Get<ServiceClientBase>(),
            initializer.Get<TrackAppLoadIdProviderBase>(),
            initializer.Get<TrackHooks>(),
            initializer.Get<DeviceInfoBase>(),
            initializer.Get<TrackSettings>().StandardPropsStrategy,
            initializer.Get<TrackAppTransparencyProviderBase>(),
            initializer.Get<BatchedTrackSettings>()));
        RegisterStorages(qdkBuilder);
        RegisterBatchedService(qdkBuilder);
        // Converts the interval from seconds to a TimeSpan, so a setting of 90 becomes one and a
        // half minutes. The server flag is passed on from TrackSettings, which keeps the heartbeat
        // in the same mode as the ID and transparency providers.
        qdkBuilder.SetFactory(static initializer => new TrackHeartbeatSettings.Builder
        {
            Interval = TimeSpan.FromSeconds(initializer.Get<TrackSettings>().TrackHeartbeatIntervalSecs),
            InitializeForServer = initializer.Get<TrackSettings>().InitializeForServer,
        }.Build()!);
        // Reports through the batched service, not through TrackServiceJson directly.
        qdkBuilder.SetFactory<TrackHeartbeatBase>(static initializer => new TrackHeartbeat(
            initializer.Get<BatchedTrackServiceBase>(),
            initializer.Get<IHeartBeat>(),
            initializer.Get<TrackHooksBase>(),
            initializer.Get<ServiceClientBase>(),
            initializer.Get<TrackHeartbeatSettings>()));
    }

    /// <summary>
    /// Registers the settings as a chain: default batch builder, then TrackSettings, then the
    /// finished batch settings.
    /// </summary>
    private static void RegisterSettings(Core.Qdk.Builder qdkBuilder)
    {
        // By default events are stored in the device's persistent data folder. CreateStorage later
        // compares the path with that same folder.
        qdkBuilder.SetFactory(static initializer => new TrackSettings.Builder
        {
            AppVersion = initializer.Get<QdkSettings>().AppVersion,
            BatchedTrackSettings = initializer.Get<BatchedTrackSettings.Builder>(),
            StoragePath = initializer.Get<DeviceInfoBase>().PersistentDataPath,
        }.Build()!);
        // Takes the batch settings out of TrackSettings instead of building them a second time, so
        // services that ask for either type work with the same values.
        qdkBuilder.SetFactory(static initializer => initializer.Get<TrackSettings>().BatchedTrackSettings!);
        qdkBuilder.SetFactory(static _ => BatchedTrackSettings.DefaultBuilder);
    }

    /// <summary>Registers the storages of the three event queues. If no folder is configured, they resolve to null.</summary>
    private static void RegisterStorages(Core.Qdk.Builder qdkBuilder)
    {
        // The compiler infers the storage type from the lambda's result, and the storage is
        // registered under that type. The three storages therefore need separate classes, although
        // their constructors take the same arguments. The null-forgiving operator lets the null
        // for a missing folder through to the batched service.
        qdkBuilder.SetFactory(static initializer => CreateStorage(
            initializer,
            static (mainThreadDispatcher, trackCallFactory, path, settings) =>
                new NormalPriorityFileTrackStorage(mainThreadDispatcher, trackCallFactory, path, settings))!);
        qdkBuilder.SetFactory(static initializer => CreateStorage(
            initializer,
            static (mainThreadDispatcher, trackCallFactory, path, settings) =>
                new HighPriorityFileTrackStorage(mainThreadDispatcher, trackCallFactory, path, settings))!);
        qdkBuilder.SetFactory(static initializer => CreateStorage(
            initializer,
            static (mainThreadDispatcher, trackCallFactory, path, settings) =>
                new SemiStructuredEventFileTrackStorage(mainThreadDispatcher, trackCallFactory, path, settings))!);
    }

    /// <summary>
    /// Registers the batched service together with the priority resolver and the remote
    /// configuration that it uses.
    /// </summary>
    private static void RegisterBatchedService(Core.Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory<ITrackCallPriorityResolver>(static _ => new TrackCallPriorityResolver());
        // The resolver is passed as a delegate to its IsHighPriorityTrackCall method, so the
        // service depends on that one decision and not on the interface.
        qdkBuilder.SetFactory<BatchedTrackServiceBase>(static initializer => new BatchedTrackService(
            initializer.Get<TrackServiceJson>(),
            initializer.Get<ServiceClientBase>(),
            initializer.Get<NetStatusBase>(),
            initializer.Get<IHeartBeat>(),
            initializer.Get<BatchedTrackSettings>(),
            initializer.Get<NormalPriorityFileTrackStorage>(),
            initializer.Get<HighPriorityFileTrackStorage>(),
            initializer.Get<SemiStructuredEventFileTrackStorage>(),
            initializer.Get<ITrackCallPriorityResolver>().IsHighPriorityTrackCall,
            initializer.Get<TrackAppLoadIdProviderBase>(),
            initializer.Get<TrackHooks>(),
            initializer.Get<TrackAppTransparencyProviderBase>(),
            initializer.Get<AutoCollectedEventsRemoteConfigProvider>()));
        // Makes batching the default: both base types lead to the factory above.
        qdkBuilder.SetFactory<TrackServiceBase>(static initializer => initializer.Get<BatchedTrackServiceBase>());
        qdkBuilder.SetFactory(static initializer => new AutoCollectedEventsRemoteConfigProvider(
            initializer.Get<PallixServiceBase>(),
            initializer.Get<PreferencesBase>(),
            initializer.Get<DeviceInfoBase>(),
            initializer.Get<QdkSettings>().AppVersion,
            initializer.Get<TrackSettings>().PallixEnvironment));
    }

    /// <summary>Creates storage on disk, or returns null if no folder is configured.</summary>
    private static T? CreateStorage<T>(
        Core.Qdk.Initializer initializer,
        Func<ThreadDispatcherBase, TrackCallFactoryBase?, string, BatchedTrackSettings?, T> createStorage)
        where T : FileTrackStorage
    {
        var settings = initializer.Get<TrackSettings>();
        // Leaves before the dispatcher and TrackServiceJson are fetched, since neither is needed
        // without a folder.
        if (string.IsNullOrEmpty(settings.StoragePath))
        {
            Log<QdkDependencyServicesTrack>.Info(
                "You're trying to create track calls storage in memory. Events not batched yet will be lost when the game restarts. "
                + "You can set TrackSettings.StoragePath to a valid path not to lose events between restarts.");
            return null;
        }

        // Warns only if the path is the engine's data folder and differs from the persistent one.
        // On a platform where both are the same folder, the default setting causes no warning. The
        // storage is created in either case.
        if (settings.StoragePath != initializer.Get<DeviceInfoBase>().PersistentDataPath && settings.StoragePath == Application.DataFolder)
        {
            Log<QdkDependencyServicesTrack>.Warn(
                "Tracking stores its events in the engine's folder {0}. "
                + "Set TrackSettings.StoragePath to DeviceInfoBase.PersistentDataPath instead.",
                settings.StoragePath);
        }

        var mainThreadDispatcher = initializer.Get<ThreadDispatcherBase>();
        // The storage gets the factory of the JSON service, so the calls it creates are of the
        // kind that this service works with.
        var trackCallFactory = initializer.Get<TrackServiceJson>().GetTrackCallFactory();
        return createStorage(mainThreadDispatcher, trackCallFactory, settings.StoragePath, settings.BatchedTrackSettings);
    }
}
