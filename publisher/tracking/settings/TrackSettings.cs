using Quenza.Core.ErrorHandling;
using Quenza.Qdk.Services.Pallix;

namespace Quenza.Qdk.Durezazi.Duvaz;

public class TrackSettings
{
    public BatchedTrackSettings? BatchedTrackSettings { get; private set; }

    /// <summary>The folder where queued events are stored. If empty, they are kept in memory only.</summary>
    public string? StoragePath { get; private set; }

    /// <summary>Specifies how requests identify the player. If null, they contain the player's ID in this application.</summary>
    public StandardPropsStrategyBase? StandardPropsStrategy { get; private set; }

    public string? AppVersion { get; private set; }

    /// <summary>Whether the SDK runs on a server instead of a player's device.</summary>
    public bool InitializeForServer { get; private set; }

    public int TrackHeartbeatIntervalSecs { get; private set; }

    public PallixEnvironment PallixEnvironment { get; private set; }

    /// <summary>Builds and validates the settings.</summary>
    public class Builder
    {
        public Builder()
        {
        }

        public Builder(TrackSettings settings)
        {
            BatchedTrackSettings = settings.BatchedTrackSettings == null
                ? null
                : new BatchedTrackSettings.Builder(settings.BatchedTrackSettings);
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

        /// <summary>Returns the settings, or null if <see cref="BatchedTrackSettings"/> is missing.</summary>
        public TrackSettings? Build()
        {
            if (!Preconditions.NotNull(BatchedTrackSettings, "TrackSettings"))
            {
                return null;
            }

            return new TrackSettings
            {
                BatchedTrackSettings = BatchedTrackSettings!.Build(),
                StoragePath = StoragePath,
                StandardPropsStrategy = StandardPropsStrategy,
                AppVersion = AppVersion,
                InitializeForServer = InitializeForServer,
                TrackHeartbeatIntervalSecs = TrackHeartbeatIntervalSecs,
                PallixEnvironment = PallixEnvironment,
            };
        }
    }
}
