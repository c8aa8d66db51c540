using Quenza.Core.ErrorHandling;
using Quenza.Qdk.Services.Pallix;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>What the tracking services are built with.</summary>
public class TrackSettings
{
    public BatchedTrackSettings? BatchedTrackSettings { get; private set; }

    /// <summary>The folder of the job files; without one, what is queued lives in memory only.</summary>
    public string? StoragePath { get; private set; }

    /// <summary>How requests name the player; without one, by his id in this application.</summary>
    public StandardPropsStrategyBase? StandardPropsStrategy { get; private set; }

    public string? AppVersion { get; private set; }

    /// <summary>Whether this is a server, which has no loads, no advertising and no heartbeat of its own.</summary>
    public bool InitializeForServer { get; private set; }

    public int TrackHeartbeatIntervalSecs { get; private set; }

    public PallixEnvironment PallixEnvironment { get; private set; }

    /// <summary>Checks settings before they are made.</summary>
    public class Builder
    {
        public Builder()
        {
        }

        public Builder(TrackSettings settings)
        {
            BatchedTrackSettings = settings.BatchedTrackSettings is { } batched ? new BatchedTrackSettings.Builder(batched) : null;
            StoragePath = settings.StoragePath;
            StandardPropsStrategy = settings.StandardPropsStrategy;
            AppVersion = settings.AppVersion;
            InitializeForServer = settings.InitializeForServer;
            TrackHeartbeatIntervalSecs = settings.TrackHeartbeatIntervalSecs;
            PallixEnvironment = settings.PallixEnvironment;
        }

        public BatchedTrackSettings.Builder? BatchedTrackSettings { get; set; }

        public string? StoragePath { get; set; }

        public StandardPropsStrategyBase? StandardPropsStrategy { get; set; }

        public string? AppVersion { get; set; }

        public bool InitializeForServer { get; set; }

        public int TrackHeartbeatIntervalSecs { get; set; } = 60;

        public PallixEnvironment PallixEnvironment { get; set; } = PallixEnvironment.Production;

        /// <summary>The settings, or none when the settings for batches are missing.</summary>
        public TrackSettings? Build() => Preconditions.NotNull(BatchedTrackSettings, "TrackSettings")
            ? new TrackSettings
            {
                BatchedTrackSettings = BatchedTrackSettings!.Build(),
                StoragePath = StoragePath,
                StandardPropsStrategy = StandardPropsStrategy,
                AppVersion = AppVersion,
                InitializeForServer = InitializeForServer,
                TrackHeartbeatIntervalSecs = TrackHeartbeatIntervalSecs,
                PallixEnvironment = PallixEnvironment,
            }
            : null;
    }
}
