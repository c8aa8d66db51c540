/*
 * Holds the interval of the track heartbeat and whether it is set up for a server. The values
 * can't change after creation, and only the nested Builder can create an instance, so each one has
 * passed the interval check in Build.
 */
using Quenza.Core.ErrorHandling;

namespace Quenza.Qdk.Durezazi.Duvaz;

public class TrackHeartbeatSettings
{
    private TrackHeartbeatSettings()
    {
    }

    public TimeSpan Interval { get; private init; }

    public bool InitializeForServer { get; private init; }

    /// <summary>Builds and validates the settings.</summary>
    public class Builder
    {
        public Builder()
        {
        }

        /// <summary>
        /// Starts from existing settings, so that a caller can change one value and have Build
        /// check the result again.
        /// </summary>
        public Builder(TrackHeartbeatSettings settings)
        {
            Interval = settings.Interval;
            InitializeForServer = settings.InitializeForServer;
        }

        public TimeSpan Interval { get; set; } = TimeSpan.FromSeconds(TrackServiceConstants.TrackHeartbeatDefaultIntervalSecs);

        public bool InitializeForServer { get; set; }

        /// <summary>Returns the settings, or null if the interval is not positive.</summary>
        public TrackHeartbeatSettings? Build() => Preconditions.True(Interval > TimeSpan.Zero, "Interval > TimeSpan.Zero")
            ? new TrackHeartbeatSettings { Interval = Interval, InitializeForServer = InitializeForServer }
            : null;
    }
}
